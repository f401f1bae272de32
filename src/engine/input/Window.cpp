#include "engine/input/Window.h"
#include "engine/input/Devices.h"
#include "engine/input/Input.h"
#include "engine/world/App.h"
#include <SDL.h>
#include <SDL_syswm.h>
#if defined(SDL_VIDEO_DRIVER_X11)
#include <X11/extensions/scrnsaver.h>
#include <X11/extensions/shape.h>
#endif
#include <algorithm>
#include <cstdlib>
#include <spawn.h>
#include <stdexcept>
#include <string_view>
#include <sys/wait.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
// Names of preferences; the sizes have a width and a height.
constexpr const char* opensInFullScreen = "fullScreen";
constexpr const char *sizeOfWindow = "window", *sizeOfFullScreen = "fullScreen";

/// The player's choice, or zeros if there is none.
Resolution remembered(const std::string& name)
{
    const Preferences& kept = App::Current().Preferences;
    return {kept.Int(name + ".width"), kept.Int(name + ".height")};
}

void remember(const std::string& name, const Resolution& chosen)
{
    Preferences& kept = App::Current().Preferences;
    kept.Set(name + ".width", chosen.Width);
    kept.Set(name + ".height", chosen.Height);
}

#if defined(SDL_VIDEO_DRIVER_X11)
int (*endProgram)(Display*, XErrorEvent*) = nullptr;
/// The first byte of all requests to the X server that concern monitors and their resolutions, and of those that
/// concern input devices. 0, which no request has, if the server does not support them.
int monitorRequests = 0, deviceRequests = 0;

/// A window manager can replace the frame around the window at any time, for example when the resolution changes. SDL
/// may then still ask for the old frame, and Xlib's own handler would end the program.
int onScreenError(Display* display, XErrorEvent* error)
{
    // SDL also restores the resolution of a monitor that has been turned off, and asks for mice that have just been
    // unplugged. It copes with the missing answers.
    if (error->error_code == BadWindow || error->request_code == monitorRequests ||
        error->request_code == deviceRequests)
        return 0;
    return endProgram(display, error);
}

/// Fills in `info`, and returns whether the window belongs to an X server.
bool isOnXServer(SDL_Window* window, SDL_SysWMinfo& info)
{
    SDL_VERSION(&info.version);
    return SDL_GetWindowWMInfo(window, &info) && info.subsystem == SDL_SYSWM_X11;
}
#endif

/// A tiled window keeps its size, whatever it asks for. SDL may still believe that the size has changed. It learns the
/// real one by asking for exactly that.
void correctSize([[maybe_unused]] SDL_Window* window, [[maybe_unused]] const Resolution& chosen)
{
#if defined(SDL_VIDEO_DRIVER_X11)
    SDL_SysWMinfo info;
    if (!isOnXServer(window, info))
        return;
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    XWindowAttributes real;
    if (!XGetWindowAttributes(info.info.x11.display, info.info.x11.window, &real) ||
        (real.width == width && real.height == height))
        return;
    SDL_SetWindowSize(window, real.width, real.height);
    // A slow window manager may still grant what it is asked for last. That must be the player's choice.
    XResizeWindow(info.info.x11.display, info.info.x11.window, static_cast<unsigned>(chosen.Width),
                  static_cast<unsigned>(chosen.Height));
#endif
}

/// Leaving full screen puts the window back where it was before. If that monitor has been turned off meanwhile, nobody
/// would see it there. SDL still believes in the monitor, but the desktop has become smaller.
void returnToDesktop([[maybe_unused]] SDL_Window* window)
{
#if defined(SDL_VIDEO_DRIVER_X11)
    SDL_SysWMinfo info;
    if (!isOnXServer(window, info))
        return;
    // The window's size does not count here: for a moment, SDL may still know that of full screen.
    int x, y;
    SDL_GetWindowPosition(window, &x, &y);
    constexpr int leastVisible = 100; // enough to see the window, and to drag it
    XWindowAttributes desktop;
    if (XGetWindowAttributes(info.info.x11.display, DefaultRootWindow(info.info.x11.display), &desktop) &&
        (x + leastVisible > desktop.width || y + leastVisible > desktop.height))
        // Not the very corner: there, some desktops would make a maximised window full screen again.
        SDL_SetWindowPosition(window, 20, 20);
#endif
}

/// Whether a monitor would stay off if it got this resolution. SDL turns it off for a moment, and gives the whole
/// desktop the same size, unless another monitor would then lie outside. The X server turns no monitor on that does not
/// fit on the desktop.
bool wouldStayOff(int monitor, const SDL_DisplayMode& resolution)
{
    SDL_Rect own{};
    int width = 0, height = 0; // of the desktop
    bool othersFit = true;
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i)
    {
        SDL_Rect place;
        SDL_DisplayMode size; // `place` can have another one during full screen
        if (SDL_GetDisplayBounds(i, &place) != 0 || SDL_GetDesktopDisplayMode(i, &size) != 0)
            continue;
        const int right = place.x + size.w, bottom = place.y + size.h;
        width = std::max(width, right), height = std::max(height, bottom);
        if (i == monitor)
            own = place;
        else if (right > resolution.w || bottom > resolution.h)
            othersFit = false;
    }
    if (othersFit)
        width = resolution.w, height = resolution.h;
    return own.x + resolution.w > width || own.y + resolution.h > height;
}
} // namespace

void ShowMessage(const std::string& title, const std::string& text)
{
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

Window::Window(const std::string& title, int width, int height)
{
    SDL_SetMainReady();
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str()); // desktops tell players what keeps the screen on
#if defined(__linux__) && !defined(__ANDROID__)
    // This is the only kind of window that the renderer can draw into. SDL would also try others, which print errors of
    // their own, and end up with an invisible one. Many players choose Wayland for all their games in the environment,
    // so this overrules it. Only tests choose "dummy", which needs no screen.
    const char* choice = SDL_GetHint(SDL_HINT_VIDEODRIVER);
    if (!choice || std::string_view(choice) != "dummy")
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "x11", SDL_HINT_OVERRIDE);
#endif
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(std::getenv("WAYLAND_DISPLAY") ? "the display needs Xwayland, which is not installed"
                                                                : "there is no display");
#if defined(SDL_VIDEO_DRIVER_X11)
    if (const auto former = XSetErrorHandler(&onScreenError); former != &onScreenError)
        endProgram = former;
    if (Display* screen = XOpenDisplay(nullptr))
    {
        int event, error;
        XQueryExtension(screen, "RANDR", &monitorRequests, &event, &error);
        XQueryExtension(screen, "XInputExtension", &deviceRequests, &event, &error);
        XCloseDisplay(screen);
    }
#endif
    const Resolution chosen = remembered(sizeOfWindow);
    if (SDL_DisplayMode screen; chosen.Width > 0 && chosen.Height > 0 && SDL_GetDesktopDisplayMode(0, &screen) == 0 &&
                                chosen.Width <= screen.w && chosen.Height <= screen.h)
        width = chosen.Width, height = chosen.Height;
    _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                               SDL_WINDOW_RESIZABLE | SDL_WINDOW_SHOWN);
    if (!_window)
    {
        std::string why = SDL_GetError();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("no window can be opened: " + why);
    }
    if (App::Current().Preferences.Int(opensInFullScreen))
    {
        const Resolution full = remembered(sizeOfFullScreen);
        SetFullScreen(true);
        SetResolution(full);
    }
    readSize();
    _devices = std::make_unique<Devices>(_window);
}

Window::~Window()
{
    _devices.reset();
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

std::string Window::NativeHandle() const
{
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(_window, &info))
        return {};
#if defined(SDL_VIDEO_DRIVER_X11)
    if (info.subsystem == SDL_SYSWM_X11)
        return std::to_string(info.info.x11.window);
#endif
#if defined(SDL_VIDEO_DRIVER_ANDROID)
    if (info.subsystem == SDL_SYSWM_ANDROID)
        return std::to_string(reinterpret_cast<uintptr_t>(info.info.android.window));
#endif
    return {};
}

void Window::LetPointerThrough()
{
#if defined(SDL_VIDEO_DRIVER_X11)
    SDL_SysWMinfo info;
    if (!isOnXServer(_window, info))
        return;
    Display* display = info.info.x11.display;
    ::Window root, parent, *inner = nullptr;
    unsigned count = 0;
    if (XQueryTree(display, info.info.x11.window, &root, &parent, &inner, &count))
        for (unsigned i = 0; i < count; ++i)
            XShapeCombineRectangles(display, inner[i], ShapeInput, 0, 0, nullptr, 0, ShapeSet, Unsorted);
    if (inner)
        XFree(inner);
#endif
}

bool Window::IsHidden() const { return SDL_GetWindowFlags(_window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED); }

void Window::SetFullScreen(bool fullScreen)
{
    if (SDL_SetWindowFullscreen(_window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) != 0)
        return;
    if (!fullScreen)
        returnToDesktop(_window);
    _fullScreen = fullScreen;
    App::Current().Preferences.Set(opensInFullScreen, fullScreen);
    remember(sizeOfFullScreen, {}); // it begins with the screen's own resolution
}

std::vector<Resolution> Window::Resolutions() const
{
    std::vector<Resolution> all;
    int display = std::max(0, SDL_GetWindowDisplayIndex(_window));
    // On Wayland, an X server only pretends to change the resolution.
    const bool changesMonitor = _fullScreen && !std::getenv("WAYLAND_DISPLAY");
    if (SDL_DisplayMode own;
        changesMonitor && SDL_GetDesktopDisplayMode(display, &own) == 0 && wouldStayOff(display, own))
        return {{own.w, own.h, own.refresh_rate}}; // after any other, it would stay off
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i)
        if (SDL_DisplayMode mode;
            SDL_GetDisplayMode(display, i, &mode) == 0 && !(changesMonitor && wouldStayOff(display, mode)))
            if (Resolution found{mode.w, mode.h, mode.refresh_rate}; all.empty() || !(all.back() == found))
                all.push_back(found);
    return all;
}

int Window::RefreshRate() const
{
    SDL_DisplayMode mode;
    return SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(_window), &mode) == 0 ? mode.refresh_rate : 0;
}

void Window::SetResolution(const Resolution& resolution)
{
    if (!_fullScreen)
    {
        SDL_RestoreWindow(_window); // a maximised window keeps its size
        SDL_SetWindowSize(_window, resolution.Width, resolution.Height);
        // If it grew from its corner, the window would extend over the edge of the screen.
        const int middle = SDL_WINDOWPOS_CENTERED_DISPLAY(std::max(0, SDL_GetWindowDisplayIndex(_window)));
        SDL_SetWindowPosition(_window, middle, middle);
        correctSize(_window, resolution);
        remember(sizeOfWindow, resolution);
        return;
    }
    const auto isChosen = [&](const Resolution& offered)
    { return offered.Width == resolution.Width && offered.Height == resolution.Height; };
    if (std::ranges::none_of(Resolutions(), isChosen))
        return;
    SDL_DisplayMode mode{.format = 0,
                         .w = resolution.Width,
                         .h = resolution.Height,
                         .refresh_rate = resolution.Rate,
                         .driverdata = nullptr};
    if (SDL_SetWindowDisplayMode(_window, &mode) == 0 && SDL_SetWindowFullscreen(_window, SDL_WINDOW_FULLSCREEN) == 0)
        remember(sizeOfFullScreen, resolution);
    // SDL locks the whole screen meanwhile, and may only send the unlocking with its next requests. By then, this
    // thread would already wait for the one that draws, which waits for the screen.
    SDL_PumpEvents();
}

void Window::readSize() { SDL_GetWindowSizeInPixels(_window, &_width, &_height); }

std::string Window::Clipboard() const
{
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Window::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

void Window::OpenAddress(const std::string& address, std::function<void()> failed)
{
    if (!address.starts_with("https://") && !address.starts_with("http://"))
        return;
#if defined(__linux__) && !defined(__ANDROID__)
    // SDL would start the same program, but cannot tell whether it exists.
    std::string program = "xdg-open", argument = address;
    char* const words[] = {program.data(), argument.data(), nullptr};
    pid_t process = 0;
    if (posix_spawnp(&process, words[0], nullptr, nullptr, words, environ) == 0)
        _openers.push_back({process, std::move(failed)});
    else
        failed();
#else
    if (SDL_OpenURL(address.c_str()) != 0)
        failed();
#endif
}

void Window::watchOpeners()
{
    // Some of these processes run for as long as their browser. If they end late, that is not a failure.
    constexpr std::chrono::seconds longestStart(10);
    for (size_t i = 0; i < _openers.size();)
    {
        int status = 0;
        if (waitpid(_openers[i].Process, &status, WNOHANG) == 0)
        {
            ++i;
            continue;
        }
        const Opener ended = std::move(_openers[i]);
        _openers.erase(_openers.begin() + static_cast<std::ptrdiff_t>(i));
        if (status != 0 && std::chrono::steady_clock::now() < ended.Began + longestStart)
            ended.Failed();
    }
}

void Window::OnInput()
{
    watchOpeners();
    App& app = App::Current();
    Input* input = app.Find<Input>();
    for (SDL_Event event; SDL_PollEvent(&event);)
    {
        switch (event.type)
        {
        case SDL_QUIT:
            QuitAsked();
            app.Quit();
            break;
        case SDL_APP_WILLENTERBACKGROUND:
            interrupt(Suspended, input);
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            Resumed();
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
                readSize(), SizeChanged();
            else if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
                interrupt(FocusLost, input);
            else if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED)
                FocusGained();
            break;
        }
        if (input)
            _devices->Hear(event, *input);
    }
    if (input)
        _devices->Follow(*input);
    // A fight may go on for a minute without input. But nobody can play without the focus.
    keepScreenOn(SDL_GetWindowFlags(_window) & SDL_WINDOW_INPUT_FOCUS);
}

void Window::keepScreenOn(bool staysOn)
{
    if (staysOn)
        return SDL_DisableScreenSaver();
    if (SDL_IsScreenSaverEnabled())
        return;
    SDL_EnableScreenSaver();
#if defined(SDL_VIDEO_DRIVER_X11)
    // On desktops without a service for this, SDL asks the X server to keep the screen on, but never takes that back.
    // Xwayland does not support these requests, and Xlib would print an error each time.
    SDL_SysWMinfo info;
    int event, error;
    if (isOnXServer(_window, info) && XScreenSaverQueryExtension(info.info.x11.display, &event, &error))
        XScreenSaverSuspend(info.info.x11.display, False);
#endif
}

void Window::interrupt(Signal<>& notice, Input* input)
{
    if (input)
        input->Interrupt();
    notice();
}

} // namespace tarnwick
