#include "tests/support/VirtualScreen.h"
#include <csignal>
#include <cstdlib>
#include <string>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
pid_t server = 0;

void stop()
{
    kill(server, SIGTERM);
    waitpid(server, nullptr, 0);
}

bool start(const char* without)
{
    int tell[2];
    if (pipe(tell) != 0)
        return false;
    const std::string end = std::to_string(tell[1]);
    server = fork();
    if (server == 0)
    {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        close(tell[0]);
        if (!freopen("/dev/null", "w", stderr))
            _exit(1);
        // Without -noreset it would restart whenever its last window closes, and refuse new windows meanwhile.
        execlp("Xvfb", "Xvfb", "-displayfd", end.c_str(), "-screen", "0", "1280x720x24", "-nolisten", "tcp", "-noreset",
               without ? "-extension" : nullptr, without, nullptr);
        _exit(1);
    }
    close(tell[1]);
    std::string number;
    for (char c; read(tell[0], &c, 1) == 1 && c != '\n';)
        number += c;
    close(tell[0]);
    if (server < 0 || number.empty())
        return false;
    setenv("DISPLAY", (":" + number).c_str(), 1);
    for (const char* forTheRealScreen : {"WAYLAND_DISPLAY", "LIBGL_ALWAYS_INDIRECT", "__GLX_VENDOR_LIBRARY_NAME"})
        unsetenv(forTheRealScreen);
    std::atexit(stop);
    return true;
}
} // namespace

bool HasVirtualScreen(const char* without)
{
    static const bool has = start(without);
    return has;
}

} // namespace tarnwick

#ifdef __SANITIZE_ADDRESS__
/// Graphics drivers leak, and they are unloaded before a report could name them. Leaks are still checked in all
/// programs that use no screen.
extern "C" int __lsan_is_turned_off() { return tarnwick::server != 0; }
#endif
