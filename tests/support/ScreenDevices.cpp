#include "tests/support/ScreenDevices.h"
#include <X11/XKBlib.h>
#include <X11/extensions/XInput2.h>
#include <X11/extensions/Xrandr.h>
#include <X11/extensions/scrnsaver.h>
#include <dlfcn.h>
#include <string_view>
#include <unistd.h>

namespace tarnwick
{

bool MoveAndUnplugMouse()
{
    // xdotool brings this library, but without its headers.
    void* library = dlopen("libXtst.so.6", RTLD_NOW);
    const auto move = library ? reinterpret_cast<int (*)(Display*, int, int, unsigned long)>(
                                    dlsym(library, "XTestFakeRelativeMotionEvent"))
                              : nullptr;
    Display* screen = move ? XOpenDisplay(nullptr) : nullptr;
    if (!screen)
        return false;
    int major = 2, minor = 1, count = 0, mouse = 0;
    XIQueryVersion(screen, &major, &minor);
    char name[] = "Second";
    XIAnyHierarchyChangeInfo change{.add = {.type = XIAddMaster, .name = name, .send_core = True, .enable = True}};
    XIChangeHierarchy(screen, &change, 1);
    XIDeviceInfo* all = XIQueryDevice(screen, XIAllMasterDevices, &count);
    for (int i = 0; i < count; ++i)
        if (std::string_view(all[i].name) == "Second pointer")
            mouse = all[i].deviceid;
    XIFreeDeviceInfo(all);
    if (mouse)
    {
        XISetClientPointer(screen, None, mouse);
        move(screen, 5, 0, 0);
        change.remove = {.type = XIRemoveMaster, .deviceid = mouse, .return_mode = XIFloating};
        XIChangeHierarchy(screen, &change, 1);
    }
    XCloseDisplay(screen);
    return mouse != 0;
}

void SwitchLayout(unsigned index)
{
    if (Display* screen = XOpenDisplay(nullptr))
        XkbLockGroup(screen, XkbUseCoreKbd, index), XCloseDisplay(screen);
}

bool AskForMonitorThatIsOff()
{
    void* library = dlopen("libXrandr.so.2", RTLD_NOW);
    const auto ask =
        library ? reinterpret_cast<void* (*)(Display*, const Time*, XID)>(dlsym(library, "XRRGetCrtcInfo")) : nullptr;
    Display* screen = ask ? XOpenDisplay(nullptr) : nullptr;
    if (!screen)
        return false;
    const Time known[2]{};
    ask(screen, known, None);
    XCloseDisplay(screen);
    return true;
}

bool PutMonitorToTheRight()
{
    Display* screen = XOpenDisplay(nullptr);
    if (!screen)
        return false;
    const Window desktop = DefaultRootWindow(screen);
    char name[] = "half";
    XRRModeInfo half{.width = 640,
                     .height = 720,
                     .dotClock = 60 * 640 * 720,
                     .hTotal = 640,
                     .vTotal = 720,
                     .name = name,
                     .nameLength = 4};
    const RRMode mode = XRRCreateMode(screen, desktop, &half);
    XRRScreenResources* all = XRRGetScreenResources(screen, desktop);
    XRRAddOutputMode(screen, all->outputs[0], mode);
    const Status status =
        XRRSetCrtcConfig(screen, all, all->crtcs[0], CurrentTime, 640, 0, mode, RR_Rotate_0, all->outputs, 1);
    XRRFreeScreenResources(all);
    XCloseDisplay(screen);
    return status == RRSetConfigSuccess;
}

bool TurnsScreenOff(int seconds)
{
    Display* screen = XOpenDisplay(nullptr);
    if (!screen)
        return false;
    XSetScreenSaver(screen, 1, 0, DontPreferBlanking, DontAllowExposures);
    XResetScreenSaver(screen);
    XScreenSaverInfo info{};
    for (int tries = 0; tries < seconds * 10 && info.state != ScreenSaverOn; ++tries)
        usleep(100'000), XScreenSaverQueryInfo(screen, DefaultRootWindow(screen), &info);
    XCloseDisplay(screen);
    return info.state == ScreenSaverOn;
}

std::shared_ptr<void> KeepWindowsAsTheyAre()
{
    // Their wishes go to this connection, and nobody grants them.
    Display* const manager = XOpenDisplay(nullptr);
    XSelectInput(manager, DefaultRootWindow(manager), SubstructureRedirectMask);
    XSync(manager, False);
    return {manager, XCloseDisplay};
}

} // namespace tarnwick
