#pragma once
#include "engine/base/Bounds.h"
#include "engine/base/Colour.h"
#include "engine/render/Texture.h"
#include <cstdint>
#include <memory>
#include <vector>

namespace tarnwick
{

/// A vertex of the interface.
struct OverlayVertex
{
    /// In pixels from the upper left corner of the screen.
    Vector2 Position;
    Vector2 Uv;
    Colour32 Tint;
};

/// Triangles with the same picture, clipped to a rectangle.
struct OverlayCommand
{
    Rect Clip;
    /// Null for a plain colour.
    std::shared_ptr<Texture> Picture;
    uint32_t FirstIndex = 0, IndexCount = 0;
};

/// A flat drawing: the interface, or a label or picture that is placed in the world.
struct OverlayFrame
{
    std::vector<OverlayVertex> Vertices;
    std::vector<uint32_t> Indices;
    std::vector<OverlayCommand> Commands;
    void Clear() { Vertices.clear(), Indices.clear(), Commands.clear(); }
};

} // namespace tarnwick
