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

/// A size that the screen can have.
struct Resolution
{
    int Width = 0, Height = 0;
    /// Pictures a second.
    int Rate = 0;
    bool operator==(const Resolution&) const = default;
};

/// The window, or the whole screen of a phone. Only an App that shows something has one, and a process has one at most.
/// It also reads the devices and hands what they say to `Input`.
class Window : public System
{
public:
    /// Throws std::runtime_error when there is no display.
    Window(const std::string& title, int width, int height);
    ~Window() override;

    /// In pixels.
    int Width() const { return _width; }
    int Height() const { return _height; }
    /// For whoever draws: the number of the native window, as decimal text. Empty where there is none.
    std::string NativeHandle() const;

    bool FullScreen() const { return _fullScreen; }
    void SetFullScreen(bool fullScreen);
    /// What the screen offers, largest first. On a phone the one it has.
    std::vector<Resolution> Resolutions() const;
    /// Refreshes a second of the screen it is on; 0 where that is not known.
    int RefreshRate() const;
    /// The size of the window or, in full screen, of the picture.
    void SetResolution(const Resolution& resolution);
    /// Texts copied in this and other programs.
    std::string Clipboard() const;
    void SetClipboard(const std::string& text);
    /// Shows a page of the web in the browser; does nothing for anything but http(s). `failed` is called, now or some
    /// frames later, where none starts.
    void OpenAddress(const std::string& address, std::function<void()> failed);

    /// Refreshes of the screen that each picture waits for; 0 waits for none. Whoever draws follows it.
    int VSync = 1;

    Signal<> SizeChanged;
    Signal<> FocusLost;
    Signal<> FocusGained;
    /// The system puts the program to sleep, or wakes it up.
    Signal<> Suspended;
    Signal<> Resumed;
    /// The program ends after this frame; last chance to save.
    Signal<> QuitAsked;

    void OnInput() override;

private:
    /// What starts the browser.
    struct Opener
    {
        int Process = 0;
        std::function<void()> Failed;
        std::chrono::steady_clock::time_point Began = std::chrono::steady_clock::now();
    };

    void watchOpeners();
    void readSize();
    void interrupt(Signal<>& notice, Input* input);

    SDL_Window* _window = nullptr;
    std::unique_ptr<Devices> _devices;
    int _width = 0, _height = 0;
    bool _fullScreen = false;
    std::vector<Opener> _openers;
};

} // namespace tarnwick
