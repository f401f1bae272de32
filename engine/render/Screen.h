#pragma once

namespace tarnwick
{

/// Size of the picture in pixels, also where nothing is drawn: `app.Kept<Screen>()`. The renderer keeps it right;
/// without one it is what a test sets.
struct Screen
{
    int Width = 1280, Height = 720;
    float Aspect() const { return Height > 0 ? static_cast<float>(Width) / static_cast<float>(Height) : 1.0f; }
};

} // namespace tarnwick
