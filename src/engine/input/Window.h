#pragma once
#include "engine/world/Callback.h"
#include "engine/world/System.h"
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

struct SDL_Window;

namespace tarnwick
{

class Devices;
class Input;

/// Shows a message in a small window of the system, and waits until the player closes it. For a game that cannot draw.
/// Returns at once if there is no display. Call it while there is no Window, so that signals can still end the program.
void ShowMessage(const std::string& title, const std::string& text);

/// A resolution that the screen supports.
struct Resolution
{
    int Width = 0, Height = 0;
    /// Refreshes per second.
    int Rate = 0;
    bool operator==(const Resolution&) const = default;
};

/// The window, or the whole screen of a phone. Only an App with graphics has one, and there is at most one per process.
/// It also reads the input devices and passes their events to `Input`.
///
/// The next start opens with the same size, full screen or not, if the screen still offers it.
class Window : public System
{
public:
    /// Throws std::runtime_error if there is no display.
    Window(const std::string& title, int width, int height);
    ~Window() override;

    /// In pixels.
    int Width() const { return _width; }
    int Height() const { return _height; }
    /// For the renderer: the number of the native window, as decimal text. Empty if there is none.
    std::string NativeHandle() const;
    /// Call this once the renderer has opened its own window inside this one. Otherwise, mouse buttons that are
    /// released outside would stay held.
    void LetPointerThrough();

    /// True while the system does not show it, for example because it is minimised.
    bool IsHidden() const;
    bool FullScreen() const { return _fullScreen; }
    void SetFullScreen(bool fullScreen);
    /// The resolutions that the screen supports, largest first. On a phone, that is its only one. In full screen, it
    /// leaves out those with which one of several monitors would stay off, now or after the game.
    std::vector<Resolution> Resolutions() const;
    /// Refreshes per second of the screen that the window is on, or 0 if unknown.
    int RefreshRate() const;
    /// Sets the size of the window or, in full screen, the resolution, if the screen offers it.
    void SetResolution(const Resolution& resolution);
    /// The text that was copied in this or another program.
    std::string Clipboard() const;
    void SetClipboard(const std::string& text);
    /// Opens a web page in the browser. Does nothing for addresses other than http(s). If no browser starts, `failed`
    /// is called, now or a few frames later.
    void OpenAddress(const std::string& address, std::function<void()> failed);

    /// The number of screen refreshes to wait for before each picture; 0 for no waiting. The renderer applies it.
    int VSync = 1;

    Signal<> SizeChanged;
    Signal<> FocusLost;
    Signal<> FocusGained;
    /// Raised when the system suspends or resumes the program.
    Signal<> Suspended;
    Signal<> Resumed;
    /// Raised when the program is about to end after this frame. This is the last chance to save.
    Signal<> QuitAsked;

    void OnInput() override;

private:
    /// The process that starts the browser.
    struct Opener
    {
        int Process = 0;
        std::function<void()> Failed;
        std::chrono::steady_clock::time_point Began = std::chrono::steady_clock::now();
    };

    void watchOpeners();
    void keepScreenOn(bool staysOn);
    void readSize();
    void interrupt(Signal<>& notice, Input* input);

    SDL_Window* _window = nullptr;
    std::unique_ptr<Devices> _devices;
    int _width = 0, _height = 0;
    bool _fullScreen = false;
    std::vector<Opener> _openers;
};

} // namespace tarnwick
