#include "ai/LevelEnemySpawner.h"
#include "core/util/Tags.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/objects/SharedMaterialManager.h"
#include "level/objects/TriggerWorksInLevelEditor.h"
#include "robot/body/MechBodyPart.h"

namespace tarnwick
{

namespace
{
bool keepsItsMaterial(const MeshRenderer& renderer)
{
    return renderer.Find<ParticleSystem>() || renderer.Self().Tag == Tags::DontSwapMaterialInEditor;
}

bool countsInEditor(const Collider& collider)
{
    return !collider.IsTrigger() || collider.Find<TriggerWorksInLevelEditor>();
}

/// The height of the lowest visible point, but at most `height`. Empty if nothing is visible.
std::optional<float> lowestPoint(const std::vector<Component*>& components, float height)
{
    bool isVisible = false;
    for (Component* component : components)
    {
        const MeshRenderer* renderer = component->As<MeshRenderer>();
        const Bounds box = renderer && !renderer->Find<ParticleSystem>() ? renderer->Box() : Bounds();
        isVisible |= !box.IsEmpty();
        if (box.Min.Y >= height)
            continue;
        // The box of a turned mesh reaches further down than the mesh itself.
        const Matrix toWorld = renderer->Self().ToWorld();
        for (const Vector3& corner : renderer->Mesh->Positions)
            height = std::min(height, toWorld.Point(corner).Y);
    }
    return isVisible ? std::optional(height) : std::nullopt;
}

void tellOfNewMaterial(const Component& below)
{
    if (IOnMaterialChanged* listener = below.FindBelow<IOnMaterialChanged>())
        listener->OnMaterialChanged();
}
} // namespace

Bounds ObjectPlacedInLevel::CalculateGlobalBounds() const
{
    Bounds box;
    const std::vector<Component*> components = ComponentsWithValues(Self());
    for (Component* component : components)
        if (const Collider* collider = component->As<Collider>(); collider && countsInEditor(*collider))
            box.Add(collider->Box());
    // The round colliders of many props reach far below what one sees of them.
    if (!box.IsEmpty() && box.Min.Y < Position().Y)
        if (const std::optional<float> lowest = lowestPoint(components, Position().Y))
            box.Min.Y = std::clamp(*lowest, box.Min.Y, box.Max.Y);
    if (!box.IsEmpty())
        return box;
    if (const LevelEnemySpawner* spawner = Find<LevelEnemySpawner>(); spawner && spawner->EnemyTemplate)
        if (const CharacterCapsule* capsule = spawner->EnemyTemplate->Find<CharacterCapsule>())
            return Bounds::Around(Position() + capsule->Centre(),
                                  {2 * capsule->Radius(), capsule->Height(), 2 * capsule->Radius()});
    return Bounds::Around(Position() + Vector3(0, FallBackBoundsSize.Y / 2, 0), FallBackBoundsSize);
}

void ObjectPlacedInLevel::measureLocalBounds()
{
    const Vector3 angles = Self().LocalEuler(), scale = Self().LocalScale();
    Self().SetLocalEuler({});
    const Bounds box = CalculateGlobalBounds();
    Self().SetLocalEuler(angles);
    _localBounds = {};
    for (Vector3 corner : {box.Min - Position(), box.Max - Position()})
    {
        for (int axis = 0; axis < 3; ++axis)
            corner[axis] = scale[axis] == 0 ? 0 : corner[axis] / scale[axis];
        _localBounds.Add(corner);
    }
}

Vector3 ObjectPlacedInLevel::GetCenterOfBoundsPosition() const { return Self().PointToWorld(_localBounds.Centre()); }

Vector3 ObjectPlacedInLevel::GetGlobalMoveCenterPosition() const
{
    const Vector3 centre = _localBounds.Centre();
    return Self().PointToWorld({centre.X, _localBounds.Min.Y, centre.Z});
}

Vector3 ObjectPlacedInLevel::GetCenterOfObjects(const std::vector<Ref<ObjectPlacedInLevel>>& levelObjects,
                                                bool useMoveCenter)
{
    Vector3 sum;
    for (const auto& placed : levelObjects)
        sum += useMoveCenter ? placed->GetGlobalMoveCenterPosition() : placed->GetCenterOfBoundsPosition();
    return levelObjects.empty() ? sum : sum / static_cast<float>(levelObjects.size());
}

Vector3 ObjectPlacedInLevel::GetPointOnBoundsInDirection(const Vector3& direction) const
{
    const Bounds box = CalculateGlobalBounds();
    return box.ClosestPoint(box.Centre() + direction * box.Size().Length());
}

Vector3 ObjectPlacedInLevel::GetWorldPositionOfLocalPointOpposite(const Vector3& localDirection) const
{
    Vector3 point = _localBounds.Centre();
    for (int axis = 0; axis < 3; ++axis)
        if (std::abs(localDirection[axis]) > 0.1f)
            point[axis] = localDirection[axis] < 0 ? _localBounds.Max[axis] : _localBounds.Min[axis];
    return Self().PointToWorld(point);
}

float ObjectPlacedInLevel::GetCrossSectionWorldLength() const
{
    return Scale(_localBounds.Size(), Self().LocalScale()).Length();
}

std::optional<Bounds> ObjectPlacedInLevel::GetGlobalRendererBounds() const
{
    const MeshRenderer* renderer = FindBelow<MeshRenderer>();
    return renderer ? std::optional(renderer->Box()) : std::nullopt;
}

std::optional<Bounds> ObjectPlacedInLevel::GetBoundsWithoutBody() const
{
    for (const Collider* collider : Self().AllBelow<Collider>())
        if (countsInEditor(*collider))
            return std::nullopt;
    Bounds box;
    for (const MeshRenderer* renderer : Self().AllBelow<MeshRenderer>())
        if (!renderer->Find<ParticleSystem>())
            box.Add(renderer->Box());
    if (!box.IsEmpty())
        return box;
    return FindBelow<ParticleSystem>() ? std::optional(CalculateGlobalBounds()) : std::nullopt;
}

std::vector<MeshRenderer*> ObjectPlacedInLevel::cachedRenderers()
{
    if (!_cachedRenderers)
    {
        _cachedRenderers.emplace();
        for (Component* component : ComponentsWithValues(Self()))
            if (MeshRenderer* renderer = component->As<MeshRenderer>())
                _cachedRenderers->push_back(renderer);
    }
    std::vector<MeshRenderer*> renderers;
    for (MeshRenderer* renderer : *_cachedRenderers)
        if (renderer && !keepsItsMaterial(*renderer))
            renderers.push_back(renderer);
    return renderers;
}

void ObjectPlacedInLevel::giveSelectionMaterial(MeshRenderer& renderer)
{
    // If the object is selected twice in a row, only the first time sees the original material.
    _currentlySelectedRenderersToOriginalMaterials.try_emplace(renderer, renderer.Material);
    renderer.Material = LevelEditorObjectPlacementManager::Instance()->GetSelectedMaterial(
        renderer.Material ? renderer.Material->Texture() : nullptr);
}

void ObjectPlacedInLevel::ChangeToSelectionVisuals()
{
    if (!_selectedChildTransform)
    {
        _cachedRenderers.reset(); // a robot gets its body after it was placed, and sometimes another one later
        for (MeshRenderer* renderer : cachedRenderers())
            giveSelectionMaterial(*renderer);
        _hasSelectionVisuals = true;
        return;
    }
    for (const Object* child : _selectedChildTransform->Children())
        if (child->Find<MechBodyPart>())
        {
            for (MeshRenderer* renderer : child->AllBelow<MeshRenderer>())
                if (!keepsItsMaterial(*renderer))
                    giveSelectionMaterial(*renderer);
            return;
        }
}

void ObjectPlacedInLevel::ChangeToNotSelectedVisuals()
{
    const auto originals = std::exchange(_currentlySelectedRenderersToOriginalMaterials, {});
    for (const auto& [renderer, material] : originals)
        if (renderer)
            renderer->Material = material;
    for (const auto& [renderer, material] : originals)
        if (renderer)
            tellOfNewMaterial(*renderer);
    _selectedChildTransform = nullptr;
    _hasSelectionVisuals = false;
}

void ObjectPlacedInLevel::RefreshSelectionVisuals()
{
    const bool wasSelected = _hasSelectionVisuals;
    ChangeToNotSelectedVisuals();
    if (wasSelected)
        ChangeToSelectionVisuals();
}

void ObjectPlacedInLevel::SetChildTransformSelected(std::string_view childName)
{
    _selectedChildTransform = Self().FindNamed(childName);
}

Object& ObjectPlacedInLevel::GetSelectedChildOrRootTransform() const
{
    return _selectedChildTransform ? *_selectedChildTransform : Self();
}

std::string ObjectPlacedInLevel::GetSelectedChildName() const
{
    return _selectedChildTransform ? _selectedChildTransform->Name : std::string();
}

void ObjectPlacedInLevel::SwapMaterialOut(const std::shared_ptr<Material>& newMaterial, const Colour& color,
                                          float glowAmount, float metallic, float smoothness, float alpha,
                                          bool isColorSelectionMaterial, bool isGlowMaterial,
                                          bool isTransparentMaterial)
{
    std::shared_ptr<Material> material = newMaterial;
    if (isGlowMaterial || isTransparentMaterial)
        material = SharedMaterialManager::Instance()->GetSharedEmissiveMaterial(newMaterial, color, glowAmount, alpha);
    else if (isColorSelectionMaterial)
        material =
            SharedMaterialManager::Instance()->GetSharedColorMaterial(newMaterial, color, metallic, smoothness, alpha);
    for (MeshRenderer* renderer : cachedRenderers())
    {
        renderer->Material = material;
        _currentlySelectedRenderersToOriginalMaterials.erase(renderer);
    }
    tellOfNewMaterial(*this);
}

void ObjectPlacedInLevel::SetGlowAmountOfMaterial(const Colour& color, float glowAmount)
{
    for (MeshRenderer* renderer : cachedRenderers())
        renderer->OwnMaterial().SetColour("_EmissionColor", color * glowAmount);
}

} // namespace tarnwick
