#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// The devices that a game uses. Without a window there is no picture, and without a sound device no audible sound.
/// Everything else works the same.
struct EngineOptions
{
    bool Window = false;
    bool Sound = false;
    int Width = 1280, Height = 720;
    std::string Title = "Tarnwick";
    /// Renders as phones do, with OpenGL ES 2.
    bool Mobile = false;
};

/// The folders with the game's data: files written by people, and files that tools have baked from them.
std::vector<std::filesystem::path> DataFolders();

/// Adds all types and systems of the engine, in the order in which each frame calls them. Returns why there is no
/// picture, although `options.Window` asks for one; otherwise an empty text.
std::string AddEngine(App& app, const EngineOptions& options = {});

/// Runs frames at the pace of a FramePacer until the App quits.
void RunLoop(App& app);

} // namespace tarnwick
