#pragma once
#include "engine/base/Bounds.h"
#include "engine/base/Colour.h"
#include "engine/render/Texture.h"
#include <cstdint>
#include <memory>
#include <vector>

namespace tarnwick
{

/// A corner of what the interface draws.
struct OverlayVertex
{
    /// In pixels from the upper left of the screen.
    Vector2 Position;
    Vector2 Uv;
    Colour32 Tint;
};

/// Triangles of one picture inside a rectangle.
struct OverlayCommand
{
    Rect Clip;
    /// None: plain colour.
    std::shared_ptr<Texture> Picture;
    uint32_t FirstIndex = 0, IndexCount = 0;
};

/// A flat drawing: the interface, or a label or picture that stands in the world.
struct OverlayFrame
{
    std::vector<OverlayVertex> Vertices;
    std::vector<uint32_t> Indices;
    std::vector<OverlayCommand> Commands;
    void Clear() { Vertices.clear(), Indices.clear(), Commands.clear(); }
};

} // namespace tarnwick
