return Engine.Run(args, new StartUp("Boot", [], []));
