#include "engine/input/LayoutSwitch.h"
#include <SDL.h>
#include <SDL_syswm.h>
#if defined(SDL_VIDEO_DRIVER_X11)
#include <X11/XKBlib.h>
#include <algorithm>
#include <span>
#include <string_view>

namespace tarnwick
{

/// Has a connection of its own, so that SDL's events stay complete.
struct LayoutSwitch::Listener
{
    struct Closer
    {
        void operator()(Display* screen) const { XCloseDisplay(screen); }
    };
    std::unique_ptr<Display, Closer> Screen{XOpenDisplay(nullptr)};
    int Extension = 0;
    bool HasSwitched = false;

    bool Begin()
    {
        if (!Screen || !XkbQueryExtension(Screen.get(), nullptr, &Extension, nullptr, nullptr, nullptr))
            return false;
        XkbSelectEventDetails(Screen.get(), XkbUseCoreKbd, XkbStateNotify, XkbGroupStateMask, XkbGroupStateMask);
        XFlush(Screen.get());
        return true;
    }

    void Listen()
    {
        while (XPending(Screen.get()) > 0)
        {
            XEvent event;
            XNextEvent(Screen.get(), &event);
            if (event.type == MappingNotify)
                XRefreshKeyboardMapping(&event.xmapping);
            HasSwitched |= event.type == Extension;
        }
    }

    /// Where Latin letters come first, the place of the letter S has one.
    bool IsLatin()
    {
        constexpr KeyCode placeOfS = 39;
        constexpr KeySym endOfLatin = 0x400;
        XkbStateRec state{};
        return XkbGetState(Screen.get(), XkbUseCoreKbd, &state) == Success &&
               XkbKeycodeToKeysym(Screen.get(), placeOfS, state.group, 0) < endOfLatin;
    }
};

LayoutSwitch::LayoutSwitch()
{
    const char* system = SDL_GetCurrentVideoDriver();
    if (!system || std::string_view(system) != "x11")
        return;
    _listener = std::make_unique<Listener>();
    if (!_listener->Begin())
        _listener.reset();
}

bool LayoutSwitch::Follow(SDL_Window* window)
{
    if (!_listener)
        return false;
    _listener->Listen();
    // Shift, Ctrl and the like come last. They are the same in each layout, and players switch with them.
    const std::span letters(SDL_GetKeyboardState(nullptr), SDL_SCANCODE_LCTRL);
    if (!_listener->HasSwitched || std::ranges::count(letters, 1) > 0)
        return false;
    _listener->HasSwitched = false;
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    // With another alphabet, the keys keep the names of the Latin letters that are also printed on them.
    if (!_listener->IsLatin() || !SDL_GetWindowWMInfo(window, &info))
        return false;
    XEvent change{};
    change.xmapping.type = MappingNotify;
    change.xmapping.display = info.info.x11.display;
    change.xmapping.request = MappingKeyboard;
    XPutBackEvent(info.info.x11.display, &change);
    return true;
}
#else
namespace tarnwick
{

struct LayoutSwitch::Listener
{
};

LayoutSwitch::LayoutSwitch() = default;

bool LayoutSwitch::Follow(SDL_Window*) { return false; }
#endif

LayoutSwitch::~LayoutSwitch() = default;

} // namespace tarnwick
