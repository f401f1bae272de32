#pragma once
#include "engine/base/Bounds.h"
#include "engine/base/Colour.h"
#include "engine/describe/Asset.h"
#include <cstdint>
#include <vector>

namespace tarnwick
{

/// Triangles to draw and to collide with. Fill the lists, then call Changed. A triangle faces where (p1−p0)×(p2−p0)
/// points: its corners run clockwise for who sees it.
class Mesh : public Asset
{
public:
    std::vector<Vector3> Positions;
    /// As many as positions, or none: then white.
    std::vector<Colour32> Colours;
    /// As many as positions, or none.
    std::vector<Vector2> Uvs;
    /// As many as positions, or none: then each triangle is flat.
    std::vector<Vector3> Normals;
    std::vector<uint32_t> Triangles;

    bool IsEmpty() const { return Triangles.empty(); }
    /// Empties the lists and keeps their memory.
    void Clear();
    /// To be called after the lists were changed. Costs next to nothing; the rest happens when it is drawn.
    void Changed() { ++_version; }
    /// The same for texture coordinates alone, which may change every frame.
    void UvsChanged() { ++_uvVersion; }
    std::shared_ptr<Mesh> Copy() const;
    /// Around all positions; right after Changed.
    const Bounds& Box() const;
    /// Averaged over the triangles that share a vertex.
    void ComputeNormals();
    /// Appends another one, moved.
    void Add(const Mesh& other, const Matrix& at = {});

    int Version() const { return _version; }
    int UvVersion() const { return _uvVersion; }
    /// The renderer's own form of it.
    std::shared_ptr<void> Ready;

    // Simple shapes around the origin.
    static std::shared_ptr<Mesh> MakeBox(const Vector3& size = {1, 1, 1}, Colour32 colour = {255, 255, 255, 255});
    /// Standing along y.
    static std::shared_ptr<Mesh> MakeCylinder(float radius = 0.5f, float height = 1, int sides = 16,
                                              Colour32 colour = {255, 255, 255, 255});
    static std::shared_ptr<Mesh> MakeSphere(float radius = 0.5f, int rings = 12,
                                            Colour32 colour = {255, 255, 255, 255});
    /// Facing up, its texture coordinates in units of `tile`; 0 spreads them over the whole.
    static std::shared_ptr<Mesh> MakePlane(float width = 1, float length = 1, float tile = 0);

private:
    int _version = 1, _uvVersion = 1;
    mutable int _boxVersion = 0;
    mutable Bounds _box;
};

} // namespace tarnwick
