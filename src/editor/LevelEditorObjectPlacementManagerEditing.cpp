#include "ai/LevelEnemySpawner.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorSelectionManager.h"
#include "editor/LevelEditorToolRestriction.h"
#include "editor/LevelEditorUI.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/objects/TriggerWorksInLevelEditor.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "robot/body/MechBodyPart.h"
#include "ui/UIManager.h"
#include <set>

namespace tarnwick
{

namespace
{
struct PlacedHit
{
    ObjectPlacedInLevel* Placed = nullptr;
    Vector3 Point;
};

/// Only the middle of a robot is solid. Its body parts are triggers.
bool isBodyPart(const Collider& collider)
{
    return MechBodyPart::TryGetFromCollider(collider) || collider.Find<BaseBodyPart>();
}

/// The nearest hit on an object for which `counts` returns true.
template <class Counts>
PlacedHit placedAlong(const Ray& ray, bool withMarkedTriggers, Counts counts)
{
    std::array<Hit, 256> hits;
    const Cast cast = Cast::Along(ray.Origin, ray.Direction).WithTriggers(withMarkedTriggers);
    for (const Hit& hit : App::Current().Get<Physics>().All(cast, hits))
        if (!hit.IsTrigger || hit.What().Find<TriggerWorksInLevelEditor>() || isBodyPart(*hit.Who))
            if (ObjectPlacedInLevel* placed = hit.What().FindAbove<ObjectPlacedInLevel>(); placed && counts(placed))
                return {placed, hit.Point};
    return {};
}

/// Distance at which the ray leaves the box. Empty if it misses the box.
std::optional<float> wayThrough(const Ray& ray, const Bounds& box)
{
    float in = 0, out = std::numeric_limits<float>::max();
    for (int axis = 0; axis < 3; ++axis)
    {
        const float toMin = (box.Min[axis] - ray.Origin[axis]) / ray.Direction[axis],
                    toMax = (box.Max[axis] - ray.Origin[axis]) / ray.Direction[axis];
        in = std::max(in, std::min(toMin, toMax));
        out = std::min(out, std::max(toMin, toMax));
    }
    return in <= out ? std::optional(out) : std::nullopt;
}

/// Grass, lamps and weather have no colliders, but authors must still be able to select them. Objects inside their
/// bounds take precedence.
ObjectPlacedInLevel* pickedAlong(const Ray& ray)
{
    PlacedHit met = placedAlong(ray, true, [](auto*) { return true; });
    constexpr float whatLiesOnTheGround = 0.3f;
    float nearest =
        met.Placed ? Distance(ray.Origin, met.Point) + whatLiesOnTheGround : std::numeric_limits<float>::max();
    for (const auto& placed : LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevel())
        if (const auto box = placed && placed->Self().IsActive() ? placed->GetBoundsWithoutBody() : std::nullopt)
            if (const auto way = wayThrough(ray, *box); way && *way < nearest)
                met.Placed = placed, nearest = *way;
    return met.Placed;
}

void dragFreelyIfRestricted(const ObjectPlacedInLevel& placed)
{
    if (LevelEditorToolRestriction::ObjectRestrictedWithCurrentTool(placed))
        LevelEditorToolManager::Instance()->SetActiveTool(LevelEditorToolType::DragFreely);
}
} // namespace

void LevelEditorObjectPlacementManager::Initialize()
{
    ResetLevelObjectCount();
    _levelRoot = App::Current().World.Create("LevelRoot");
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorLevelOpened, this,
                            &LevelEditorObjectPlacementManager::onLevelOpened);
    events.AddEventListener(GlobalEvents::LevelEditorAnimationKeyframesAddedToSelection, this,
                            &LevelEditorObjectPlacementManager::onKeyframesSelected);
    events.AddEventListener(GlobalEvents::LevelEditorToolChanged, this,
                            &LevelEditorObjectPlacementManager::DeselectIncompatibleObjects);
}

void LevelEditorObjectPlacementManager::onLevelOpened()
{
    _isDragging = _hasCreatedObjectsBeingPlaced = false;
    _selectedSceneObjects.clear();
    reserveCopiedIndices();
    DispatchEvent(GlobalEvents::LevelEditorSelectionChanged);
}

bool LevelEditorObjectPlacementManager::isSelected(const ObjectPlacedInLevel* placed) const
{
    return std::ranges::any_of(_selectedSceneObjects, [&](const auto& selected) { return selected.Get() == placed; });
}

void LevelEditorObjectPlacementManager::Select(ObjectPlacedInLevel& objectToSelect, bool deselectAllAnimationTracks)
{
    if (deselectAllAnimationTracks)
        SelectAll({objectToSelect});
    else
        addToSelection({objectToSelect});
}

void LevelEditorObjectPlacementManager::SelectAll(const Objects& objectsToSelect)
{
    LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    animations.DeselectAllTracksOfSelectedAnimation();
    for (const auto& placed : objectsToSelect)
        animations.DeselectKeyframesNotBeloningToObject(placed->UniqueIndex);
    addToSelection(objectsToSelect);
}

void LevelEditorObjectPlacementManager::addToSelection(const Objects& objects)
{
    const size_t before = _selectedSceneObjects.size();
    std::set<const ObjectPlacedInLevel*> selected(_selectedSceneObjects.begin(), _selectedSceneObjects.end());
    for (const auto& placed : objects)
        if (selected.insert(placed).second)
        {
            _selectedSceneObjects.push_back(placed);
            placed->ChangeToSelectionVisuals();
        }
    if (_selectedSceneObjects.size() == before)
        return;
    LevelEditorSelectionManager::Instance()->ClearFileAndLibrarySelections();
    DispatchEvent(GlobalEvents::LevelEditorSelectionChanged);
}

const std::shared_ptr<Material>&
LevelEditorObjectPlacementManager::GetSelectedMaterial(const std::shared_ptr<Texture>& texture)
{
    std::shared_ptr<Material>& material = _selectedMaterials[texture];
    if (!material)
    {
        material = SelectedMaterialTemplate->Copy();
        if (texture)
            material->SetTexture("_MainTex", texture);
    }
    return material;
}

void LevelEditorObjectPlacementManager::Deselect(ObjectPlacedInLevel& objectToDeselect)
{
    if (std::erase(_selectedSceneObjects, Ref(objectToDeselect)) == 0)
        return;
    objectToDeselect.ChangeToNotSelectedVisuals();
    DispatchEvent(GlobalEvents::LevelEditorSelectionChanged);
}

void LevelEditorObjectPlacementManager::DeselectEverything()
{
    for (const auto& placed : std::exchange(_selectedSceneObjects, {}))
        placed->ChangeToNotSelectedVisuals();
    DispatchEvent(GlobalEvents::LevelEditorSelectionChanged);
}

void LevelEditorObjectPlacementManager::TemporarilyDeselectEverything()
{
    _isDeselectingButGoingToReselect = true;
    DeselectEverything();
    _isDeselectingButGoingToReselect = false;
}

void LevelEditorObjectPlacementManager::SelectObjectWithID(int targetObjectID, const Object* levelRoot,
                                                           bool deselectAllAnimationTracks,
                                                           std::string_view childNameToSelect)
{
    ObjectPlacedInLevel* placed = GetObjectWithID(targetObjectID, levelRoot);
    if (!placed)
        return;
    if (!childNameToSelect.empty())
        placed->SetChildTransformSelected(childNameToSelect);
    Select(*placed, deselectAllAnimationTracks);
}

void LevelEditorObjectPlacementManager::DeselectEnemiesOfWrongDifficultyIndex()
{
    for (const auto& placed : Objects(_selectedSceneObjects))
        if (!isOfEditedDifficulty(*placed))
            Deselect(*placed);
}

void LevelEditorObjectPlacementManager::DeselectIncompatibleObjects()
{
    const LevelEditorToolType tool = LevelEditorToolManager::Instance()->GetActiveToolType();
    if (tool == LevelEditorToolType::Scale || tool == LevelEditorToolType::Rotate)
        return;
    for (const auto& placed : Objects(_selectedSceneObjects))
        if (LevelEditorToolRestriction::ObjectRestrictedWithCurrentTool(*placed))
            Deselect(*placed);
}

bool LevelEditorObjectPlacementManager::HasEnemySelected() const
{
    for (const ObjectPlacedInLevel* placed : _selectedSceneObjects)
        if (placed->Find<LevelEnemySpawner>())
            return true;
    return false;
}

bool LevelEditorObjectPlacementManager::HasSelectionThatCanBeAssignedToSections() const
{
    return _selectedSceneObjects.size() > 1 ||
           (HasObjectsSelected() && !_selectedSceneObjects.front()->LevelObjectEntry->IsSection());
}

Bounds LevelEditorObjectPlacementManager::CalculateSelectedObjectsBounds() const
{
    Bounds box;
    for (const auto& placed : _selectedSceneObjects)
        box.Add(placed->CalculateGlobalBounds());
    return box.IsEmpty() ? Bounds::Around({}, {}) : box;
}

void LevelEditorObjectPlacementManager::StartDraggingFromLibrary()
{
    DeselectEverything();
    _isDragging = true;
    _hasCreatedObjectsBeingPlaced = false;
    _draggingMouseOffset = {};
    _dragBeginsAt.reset();
}

void LevelEditorObjectPlacementManager::CancelDraggingFromLibrary()
{
    StopDragging();
    if (std::exchange(_hasCreatedObjectsBeingPlaced, true))
        onConfirmDelete(); // only the new object is selected
}

void LevelEditorObjectPlacementManager::StopDragging()
{
    _isDragging = false;
    DispatchEvent(GlobalEvents::LevelEditorSceneDraggingStopped);
}

void LevelEditorObjectPlacementManager::OnFrame()
{
    const LevelEditorUI* screen = LevelEditorUI::Instance();
    if (!GameModeManager::IsInLevelEditor() || (screen && screen->AreAnyDialogsOpen()) || !Camera::Main())
        return;
    if (_shouldSynchSelectionToKeyframesNextFrame)
        selectObjectsOfKeyframes();
    if (_isDragging)
        drag();
    // Space with the left button pans the camera.
    const Input& input = App::Current().Get<Input>();
    const UIManager* panels = UIManager::Instance();
    if (input.MouseWentDown(0) && !input.IsHeld(Key::Space) &&
        !LevelEditorToolManager::Instance()->IsMouseOverAnyTool() && !(panels && panels->IsMouseOverUIElement()))
        onPress();
}

void LevelEditorObjectPlacementManager::selectObjectsOfKeyframes()
{
    DeselectEverything();
    const LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    if (const LevelEditorAnimation* animation = animations.GetSelectedAnimation())
        for (int id : animations.GetObjectIDsForSelectedKeyframes())
            SelectObjectWithID(id, animation->GetLevelRoot(), false);
    _shouldSynchSelectionToKeyframesNextFrame = false;
}

void LevelEditorObjectPlacementManager::onPress()
{
    const Camera& camera = *Camera::Main();
    const Vector2 pointer = App::Current().Get<Input>().MousePosition();
    ObjectPlacedInLevel* picked = pickedAlong(camera.RayThroughPixel(pointer));
    _objectSelectedOnButtonDown = picked;
    if (!picked || !isSelected(picked))
    {
        LevelEditorAnimationManager::Instance()->DeselectAllTracksOfSelectedAnimation();
        if (!InputManager::IsHoldingMultiSelectKey())
            picked ? TemporarilyDeselectEverything() : DeselectEverything();
        if (picked)
            Select(*picked, true);
        return;
    }
    if (InputManager::IsHoldingMultiSelectKey())
        return Deselect(*picked);
    dragFreelyIfRestricted(*picked);
    if (LevelEditorToolManager::Instance()->GetActiveToolType() != LevelEditorToolType::DragFreely)
        return; // the tool's own handles do the dragging
    _isDragging = _hasCreatedObjectsBeingPlaced = true;
    _dragBeginsAt = pointer;
    const Vector3 handle = camera.ToPixels(picked->GetGlobalMoveCenterPosition());
    _draggingMouseOffset = Vector2(handle.X, handle.Y) - pointer;
}

void LevelEditorObjectPlacementManager::drag()
{
    const Vector2 pointer = App::Current().Get<Input>().MousePosition();
    // A click without movement must not move the object, nor record anything.
    if (_dragBeginsAt == pointer)
        return;
    _dragBeginsAt.reset();
    const Camera& camera = *Camera::Main();
    const Ray ray = camera.RayThroughPixel(pointer + _draggingMouseOffset);
    PlacedHit ground = placedAlong(ray, false, [&](auto* placed) { return !isSelected(placed); });
    if (!ground.Placed)
    {
        float distance;
        if (!RayMeetsPlane(ray, {}, Vector3::Up(), distance))
            return;
        ground.Point = ray.At(distance);
    }
    if (camera.ToPixels(ground.Point).Z > camera.Far) // near the horizon, it is too far away to be seen
        return;
    if (!std::exchange(_hasCreatedObjectsBeingPlaced, true))
        if (ObjectPlacedInLevel* dropped = placeNew(LevelEditorSelectionManager::Instance()->GetSelectedLibraryItem()))
        {
            dragFreelyIfRestricted(*dropped);
            Select(*dropped, true);
            _objectSelectedOnButtonDown = dropped;
        }

    Vector3 move;
    if (_objectSelectedOnButtonDown)
    {
        const Vector3 handle = _objectSelectedOnButtonDown->GetGlobalMoveCenterPosition();
        move = ground.Point - Vector3(handle.X, CalculateSelectedObjectsBounds().Min.Y, handle.Z);
    }
    else
        TheLog().Warning("Warning: _objectSelect Is somehow null while draging;\n"
                         "For some reason we are trying to drag while there is no object under pointer!");
    for (const auto& placed : Objects(_selectedSceneObjects))
    {
        placed->OnPositionAboutToChange();
        placed->Self().SetPosition(placed->Position() + move);
        placed->OnPositionChanged();
    }
    if (HasObjectsSelected())
        DispatchEvent(GlobalEvents::LevelEditorItemMovedScaledOrRotated);
}

void LevelEditorObjectPlacementManager::DeleteCurrentSelection()
{
    if (_selectedSceneObjects.size() > 1 || (HasObjectsSelected() && _selectedSceneObjects.front()->CanBeDeleted()))
        LevelEditorUI::Instance()->DeleteConfirmationDialog->Show(
            _selectedSceneObjects, {this, &LevelEditorObjectPlacementManager::onConfirmDelete});
}

void LevelEditorObjectPlacementManager::onConfirmDelete()
{
    for (const auto& placed : std::exchange(_selectedSceneObjects, {}))
    {
        if (placed && placed->CanBeDeleted())
        {
            placed->OnObjectAboutToBeDeleted();
            placed->Self().DestroyNow();
        }
        else if (placed)
            placed->ChangeToNotSelectedVisuals();
    }
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    DispatchEvent(GlobalEvents::LevelEditorSelectionChanged);
    DispatchEvent(GlobalEvents::LevelEditorObjectDeleted);
}

} // namespace tarnwick
