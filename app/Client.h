#pragma once

namespace app {

/// Runs the game that the command line names until it ends. Returns the exit status of the process.
int runClient(int argc, char* argv[]);

}
