/*
 * Turns the current scale of a block into a mesh and hands it to the renderer. OnStarted builds
 * once; in the level editor, OnFrame then compares the scale and builds again after a change. A
 * build lets the derived fill work on a new mesh, computes the normals, and swaps the result for
 * an equal mesh that is still in use, unless the class alters its mesh later.
 */
#include "level/blocks/BlockConstructor.h"
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include <string_view>
#include <unordered_map>

namespace tarnwick
{

namespace
{
/// The meshes of all blocks. A level may have thousands of the same block, and each mesh takes about 10 kB, including
/// the data of the renderer.
class BuiltMeshes
{
public:
    /// Returns a mesh with the same content if a block has one; otherwise this one.
    std::shared_ptr<Mesh> SharedLike(const std::shared_ptr<Mesh>& mesh)
    {
        // Entries of dead meshes stay until the map reaches the limit. Twice the survivors plus
        // 256, so 456 after 100 survivors, keeps these sweeps rare as the level grows.
        if (_byContent.size() >= _mostBeforeCleaning)
        {
            std::erase_if(_byContent, [](const auto& entry) { return entry.second.expired(); });
            _mostBeforeCleaning = 2 * _byContent.size() + 256;
        }
        std::weak_ptr<Mesh>& known =
            _byContent[(hashOf(mesh->Positions) * 31 + hashOf(mesh->Uvs)) * 31 + hashOf(mesh->Triangles)];
        // Different meshes can have the same hash, so the content decides. On such a clash the
        // newer mesh takes over the entry, and the earlier one lives on with its blocks.
        if (std::shared_ptr<Mesh> earlier = known.lock(); earlier && earlier->Positions == mesh->Positions &&
                                                          earlier->Uvs == mesh->Uvs &&
                                                          earlier->Triangles == mesh->Triangles)
            return earlier;
        known = mesh;
        return mesh;
    }

private:
    template <class T>
    static size_t hashOf(const std::vector<T>& list)
    {
        return std::hash<std::string_view>()({reinterpret_cast<const char*>(list.data()), list.size() * sizeof(T)});
    }

    // Weak, so that the map itself keeps no mesh alive.
    std::unordered_map<size_t, std::weak_ptr<Mesh>> _byContent;
    size_t _mostBeforeCleaning = 256;
};
} // namespace

BlockConstructor::BlockConstructor(const Vector3& base, float margin, float uMargin, float vMargin)
    : _xBase(base.X), _yBase(base.Y), _zBase(base.Z), _margin(margin), _uMargin(uMargin), _vMargin(vMargin)
{
}

void BlockConstructor::Describe(TypeOf<BlockConstructor>& type)
{
    type.Field("_xBase", &BlockConstructor::_xBase);
    type.Field("_yBase", &BlockConstructor::_yBase);
    type.Field("_zBase", &BlockConstructor::_zBase);
    type.Field("_margin", &BlockConstructor::_margin);
    type.Field("_uMargin", &BlockConstructor::_uMargin);
    type.Field("_vMargin", &BlockConstructor::_vMargin);
}

void BlockConstructor::OnStarted()
{
    checkLevelEditor = GameModeManager::IsInLevelEditor();
    build();
}

void BlockConstructor::OnFrame()
{
    if (checkLevelEditor)
        watchScale();
    else
        EndFrameSteps();
}

void BlockConstructor::watchScale()
{
    if (hasChanged(_builtForScale, readScale()))
        build();
}

void BlockConstructor::rebuildOnEditedValues()
{
    // Reads checkLevelEditor, so it must be called after BlockConstructor::OnStarted has set that.
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>(); placed && checkLevelEditor)
        placed->AddValueChangedListener({this, &BlockConstructor::onLevelEditorValueChanged});
}

void BlockConstructor::build()
{
    constexpr float leastScale = 0.001f, mostScale = 100000;
    // Keeps the scale as it was read. If the limited one were kept, the hasChanged of this class
    // would find 0 and 0.001 different in every frame and rebuild each time.
    Vector3 scale = _builtForScale = readScale();
    // Derived classes divide by the scale, so 0 becomes 0.001, while -2 becomes 2.
    for (int axis = 0; axis < 3; ++axis) // a mirrored block has the same mesh
        scale[axis] = std::abs(scale[axis]) > leastScale ? std::min(std::abs(scale[axis]), mostScale) : leastScale;
    // A new mesh each time, because other blocks may still show the old one.
    const auto mesh = std::make_shared<Mesh>();
    fill(*mesh, scale);
    mesh->ComputeNormals();
    _mesh = changesMesh() ? mesh : App::Current().Kept<BuiltMeshes>().SharedLike(mesh);
    if (MeshRenderer* renderer = Find<MeshRenderer>())
        renderer->Mesh = _mesh;
    // Comes last, so that overrides find _mesh already set.
    onBuilt();
}

} // namespace tarnwick
