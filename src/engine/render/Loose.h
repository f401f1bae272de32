#pragma once
#include "engine/render/Batches.h"

namespace tarnwick
{

class Camera;
struct Particle;

/// A flat drawing that is placed in the world for this frame.
struct Standing
{
    OverlayFrame Frame;
    Matrix At;
    uint32_t Layer;
};

/// Draws particles, lines, trails, lens flares and flat drawings in the world. Their vertices are rewritten for each
/// camera.
class Loose
{
public:
    explicit Loose(Gpu& gpu);

    /// Collects what a camera sees. The indices are appended to `into`, like those of the meshes.
    void Look(const Sight& sight, const Matrix& camera, float slope, Shown& shown,
              const std::vector<Standing>& standing, std::vector<uint32_t>& into);
    /// Draws small cubes and the like. They are lit like meshes, but receive no shadows.
    void DrawSolid();
    void DrawRest();

private:
    struct Vertex
    {
        Vector3 Position;
        Colour32 Colour;
        Vector2 Uv;
    };
    struct Batch
    {
        Material::Blending Blend;
        std::shared_ptr<Texture> Picture;
        std::shared_ptr<Material> Look;
        uint32_t FirstIndex, IndexCount;
        float Distance;
    };

    void begin(const std::shared_ptr<Material>& look, const std::shared_ptr<Texture>& otherwise, const Vector3& near);
    void end(std::vector<Batch>& list);
    void quad(const Vector3& centre, const Vector3& x, const Vector3& y, Colour32 colour);
    void ribbon(std::span<const Vector3> points, float startWidth, float endWidth, const Colour& start,
                const Colour& end);
    void solid(const Particle& particle, float size, const Prepared& shape);
    void speck(const Particle& particle, float size, bool isTiny);

    Gpu& _gpu;
    VertexStore _flat, _solid;
    std::vector<Vertex> _vertices;
    std::vector<SolidVertex> _solidVertices;
    /// The new indices of a solid particle's vertices.
    std::vector<uint32_t> _corners;
    std::vector<Batch> _batches, _solidBatches;
    Batch _open;
    std::vector<uint32_t>* _into = nullptr;
    Sight _sight;
    /// The camera's own axes.
    Vector3 _right, _up;
    std::shared_ptr<Texture> _dot;
    std::shared_ptr<Mesh> _cube;
    std::shared_ptr<Material> _added;
};

} // namespace tarnwick
