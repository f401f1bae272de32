#pragma once

namespace tarnwick
{

/// The size of the picture in pixels, even if nothing is drawn: `app.Kept<Screen>()`. The renderer keeps it up to date.
/// Tests without a renderer can set it themselves.
struct Screen
{
    int Width = 1280, Height = 720;
    float Aspect() const { return Height > 0 ? static_cast<float>(Width) / static_cast<float>(Height) : 1.0f; }
};

} // namespace tarnwick
