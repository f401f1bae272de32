#include "level/blocks/BlockConstructor.h"
#include "engine/render/MeshRenderer.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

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
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>(); placed && checkLevelEditor)
        placed->AddValueChangedListener({this, &BlockConstructor::onLevelEditorValueChanged});
}

void BlockConstructor::build()
{
    constexpr float leastScale = 0.001f, mostScale = 100000;
    Vector3 scale = _builtForScale = readScale();
    for (int axis = 0; axis < 3; ++axis) // a mirrored block has the same mesh
        scale[axis] = std::abs(scale[axis]) > leastScale ? std::min(std::abs(scale[axis]), mostScale) : leastScale;
    _mesh = std::make_shared<Mesh>();
    fill(*_mesh, scale);
    _mesh->ComputeNormals();
    _mesh->Changed();
    if (MeshRenderer* renderer = Find<MeshRenderer>())
        renderer->Mesh = _mesh;
    onBuilt();
}

} // namespace tarnwick
