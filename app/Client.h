#pragma once

namespace app {

/// Plays the game that the command line names, to its end. Answers the status of the process.
int runClient(int argc, char* argv[]);

}
