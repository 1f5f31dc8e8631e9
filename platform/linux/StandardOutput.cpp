#include "platform/StandardOutput.h"

#include <cstdio>

#include <fcntl.h>
#include <unistd.h>

namespace platform {

void runSilently(const std::function<void()>& function)
{
    std::fflush(stdout);
    const int output = fcntl(STDOUT_FILENO, F_DUPFD_CLOEXEC, 0);
    const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    if (output >= 0 && nowhere >= 0) dup2(nowhere, STDOUT_FILENO);
    function();
    std::fflush(stdout);
    if (output >= 0) {
        dup2(output, STDOUT_FILENO);
        close(output);
    }
    if (nowhere >= 0) close(nowhere);
}

}
