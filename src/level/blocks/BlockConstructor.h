#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Mesh.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Builds the mesh of a building block for its current scale, so that borders keep their width and the picture repeats
/// when the block is stretched. In play this happens once, at the start; in the editor, whenever the scale changes. The
/// mesh goes to the MeshRenderer on the same object, and spans from the origin to the base size. Blocks that look the
/// same share it.
class BlockConstructor : public Component
{
public:
    static void Describe(TypeOf<BlockConstructor>& type);
    Vector3 BaseSize() const { return {_xBase, _yBase, _zBase}; }

    void OnStarted() override;
    void OnFrame() override;

protected:
    BlockConstructor(const Vector3& base, float margin = 0, float uMargin = 0, float vMargin = 0);

    void build();
    /// Fills an empty mesh with positions, texture coordinates and triangles. No component of the scale is below 0.001.
    virtual void fill(Mesh& mesh, const Vector3& scale) = 0;
    /// True if the class changes the finished mesh, which other blocks must not share then.
    virtual bool changesMesh() const { return false; }
    virtual Vector3 readScale() const { return Self().LocalScale(); }
    virtual bool hasChanged(const Vector3& before, const Vector3& now) const
    {
        return SquaredDistance(before, now) >= 1e-10f;
    }
    virtual void onBuilt() {}
    /// In the editor, rebuilds the mesh whenever a value of the placed object is edited.
    void rebuildOnEditedValues();
    void watchScale();

    /// Its size at scale 1.
    float _xBase, _yBase, _zBase;
    /// The width of borders, in world units and in texture coordinates.
    float _margin, _uMargin, _vMargin;
    bool checkLevelEditor = false;
    std::shared_ptr<Mesh> _mesh;

private:
    void onLevelEditorValueChanged(const std::string&) { build(); }

    Vector3 _builtForScale;
};

} // namespace tarnwick
