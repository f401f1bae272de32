#pragma once
#include "engine/render/Batches.h"

namespace tarnwick
{

class Camera;
struct Particle;

/// A flat drawing that stands in the world for this frame.
struct Standing
{
    OverlayFrame Frame;
    Matrix At;
    uint32_t Layer;
};

/// Particles, lines, trails, lens flares and flat drawings in the world: corners that are written anew for each camera.
class Loose
{
public:
    explicit Loose(Gpu& gpu);

    /// Gathers what a camera sees. The indices go to `into`, as those of the meshes.
    void Look(const Sight& sight, const Matrix& camera, float slope, Shown& shown,
              const std::vector<Standing>& standing, std::vector<uint32_t>& into);
    /// Small cubes and the like, lit as meshes are, but without shadows.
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
    /// Which of them the corners of a solid particle became.
    std::vector<uint32_t> _corners;
    std::vector<Batch> _batches, _solidBatches;
    Batch _open;
    std::vector<uint32_t>* _into = nullptr;
    Sight _sight;
    /// The camera's own directions.
    Vector3 _right, _up;
    std::shared_ptr<Texture> _dot;
    std::shared_ptr<Mesh> _cube;
    std::shared_ptr<Material> _added;
};

} // namespace tarnwick
