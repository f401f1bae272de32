#pragma once
#include "engine/base/Bounds.h"
#include "engine/base/Colour.h"
#include "engine/describe/Asset.h"
#include <cstdint>
#include <vector>

namespace tarnwick
{

/// Triangles for drawing and for collisions. Fill the lists, then call Changed. A triangle faces in the direction of
/// (p1−p0)×(p2−p0): its corners run clockwise for a viewer in front of it.
class Mesh : public Asset
{
public:
    std::vector<Vector3> Positions;
    /// As many as positions, or empty for white.
    std::vector<Colour32> Colours;
    /// As many as positions, or empty.
    std::vector<Vector2> Uvs;
    /// As many as positions, or empty for flat triangles.
    std::vector<Vector3> Normals;
    std::vector<uint32_t> Triangles;

    bool IsEmpty() const { return Triangles.empty(); }
    /// Empties the lists but keeps their memory.
    void Clear();
    /// Call this after changing the lists. It costs almost nothing; the actual work is done when the mesh is drawn.
    void Changed() { ++_version; }
    /// The same, but only for texture coordinates. They may change every frame.
    void UvsChanged() { ++_uvVersion; }
    std::shared_ptr<Mesh> Copy() const;
    /// The box around all positions. Correct immediately after Changed.
    const Bounds& Box() const;
    /// Computes each vertex's normal as the average of its triangles.
    void ComputeNormals();
    /// Appends another mesh, transformed by `at`.
    void Add(const Mesh& other, const Matrix& at = {});

    int Version() const { return _version; }
    int UvVersion() const { return _uvVersion; }
    /// Data of the renderer.
    std::shared_ptr<void> Ready;

    // Simple shapes around the origin.
    static std::shared_ptr<Mesh> MakeBox(const Vector3& size = {1, 1, 1}, Colour32 colour = {255, 255, 255, 255});
    /// Its axis is y.
    static std::shared_ptr<Mesh> MakeCylinder(float radius = 0.5f, float height = 1, int sides = 16,
                                              Colour32 colour = {255, 255, 255, 255});
    static std::shared_ptr<Mesh> MakeSphere(float radius = 0.5f, int rings = 12,
                                            Colour32 colour = {255, 255, 255, 255});
    /// Faces up. One unit of texture coordinates covers `tile`; 0 spreads the texture over the whole plane.
    static std::shared_ptr<Mesh> MakePlane(float width = 1, float length = 1, float tile = 0);

private:
    int _version = 1, _uvVersion = 1;
    mutable int _boxVersion = 0;
    mutable Bounds _box;
};

} // namespace tarnwick
