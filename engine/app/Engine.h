#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// Which senses a game has. Without a window or sound device everything but the picture and the audible sound works the
/// same.
struct EngineOptions
{
    bool Window = false;
    bool Sound = false;
    int Width = 1280, Height = 720;
    std::string Title = "Tarnwick";
    /// Draws as phones do, with OpenGL ES 2.
    bool Mobile = false;
};

/// Folders of the game's data: what people write, and what tools have baked of it.
std::vector<std::filesystem::path> DataFolders();

/// Adds all types and systems of the engine, in the order in which the frame calls them.
void AddEngine(App& app, const EngineOptions& options = {});

/// Runs frames at the pace of FramePacer, until the App quits.
void RunLoop(App& app);

} // namespace tarnwick
