/*
 * Holds what the editor's tools share: showing and hiding handles, keeping them over the
 * selection, turning the pointer into points in the level, and changing the selected objects.
 * Refresh settles visibility first, then lets the tool drag, then moves the handles after the
 * objects. Derived tools fill in drag and stopToolDragging, as SelectTool does for its frame.
 * ToolHandle swaps materials under the pointer and leaves it to derived handles to say whether a
 * drag is running.
 */
#include "editor/tools/LevelEditorTool.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolRestriction.h"
#include "editor/LevelEditorUI.h"
#include "engine/input/Input.h"
#include "engine/physics/Cast.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "ui/UIManager.h"

namespace tarnwick
{

void LevelEditorTool::Describe(TypeOf<LevelEditorTool>& type)
{
    type.Field("ToolCamera", &LevelEditorTool::ToolCamera);
    type.Field("ToolType", &LevelEditorTool::ToolType);
    type.Field("CenterAtBottom", &LevelEditorTool::CenterAtBottom);
    type.Field("RespectObjectChildSelections", &LevelEditorTool::RespectObjectChildSelections);
}

void LevelEditorTool::OnCreated() { Self().SetActive(false); }

void LevelEditorTool::Show() { Self().SetActive(true); }

const LevelEditorTool::Objects& LevelEditorTool::selection()
{
    return LevelEditorObjectPlacementManager::Instance()->GetSelectedSceneObjects();
}

Vector2 LevelEditorTool::pointer() { return App::Current().Get<Input>().MousePosition(); }

bool LevelEditorTool::IsPointerOverCanvas()
{
    const UIManager* panels = UIManager::Instance();
    return panels && panels->IsMouseOverUIElement();
}

// Refreshing visibility can switch the tool off, so the state is read only afterwards. The handles
// are placed after the drag, so they show the objects' new position at once.
void LevelEditorTool::Refresh()
{
    refreshVisibility();
    if (!Self().IsActiveSelf())
        return;
    drag();
    synchPositionToSelectedItems();
}

// Applies the pointer's last movement before the drag ends. The end is handled even if the tool is
// hidden.
void LevelEditorTool::FinishDrag()
{
    if (Self().IsActiveSelf())
        drag();
    stopToolDragging();
}

bool LevelEditorTool::isActiveTool() const
{
    const LevelEditorUI* screen = LevelEditorUI::Instance();
    // The mode is tested first, so the tool manager is not used outside the level editor. Without
    // an editor screen, no dialog counts as open.
    return GameModeManager::IsInLevelEditor() && LevelEditorToolManager::Instance()->GetActiveToolType() == ToolType &&
           !TimeManager::Instance()->IsGamePaused() && !(screen && screen->IsAnyDialogueOpen());
}

// An object without the restriction component may be changed by every tool.
bool LevelEditorTool::mayChange(const ObjectPlacedInLevel& placed) const
{
    const LevelEditorToolRestriction* restriction = placed.Find<LevelEditorToolRestriction>();
    return !restriction || !restriction->IsToolRestricted(ToolType);
}

// With nothing selected, any_of is false and the handles are hidden.
void LevelEditorTool::refreshVisibility()
{
    // Limbs can be posed even if the tool is restricted for their robot.
    showIf(isActiveTool() &&
           std::ranges::any_of(selection(), [this](const ObjectPlacedInLevel* placed)
                               { return placed->HasChildTransformSelected() || mayChange(*placed); }));
}

// Acts only when the state changes. Hiding ends a running drag while the tool is still active, so
// a dialog that opens in the middle of a drag leaves no drag behind.
void LevelEditorTool::showIf(bool isWanted)
{
    if (isWanted == Self().IsActiveSelf())
        return;
    if (isWanted)
        return Show();
    stopToolDragging();
    onToolDisabled();
    Self().SetActive(false);
}

// The selection must not be empty, because its first object is read before anything else.
Vector3 LevelEditorTool::getAverageWorldPosition(const Objects& selectedSceneObjects) const
{
    const ObjectPlacedInLevel& first = *selectedSceneObjects.front();
    if (RespectObjectChildSelections && selectedSceneObjects.size() == 1 && first.HasChildTransformSelected())
        return first.GetSelectedChildOrRootTransform().Position();
    return ObjectPlacedInLevel::GetCenterOfObjects(selectedSceneObjects, CenterAtBottom);
}

// Converts a viewport position, where 0.5 is the centre, into the tool camera's own units. With a
// half height of 5 and an aspect of 2, a viewport X of 0.75 becomes 0.25 * 2 * 5 * 2 = 5. The
// depth is kept.
void LevelEditorTool::standOver(const Vector3& point)
{
    const Vector3 seen = Camera::Main()->ToViewport(point);
    const float half = ToolCamera->HalfHeight;
    Self().SetLocalPosition(
        {(seen.X - 0.5f) * 2 * half * ToolCamera->Aspect(), (seen.Y - 0.5f) * 2 * half, Self().LocalPosition().Z});
}

void LevelEditorTool::synchPositionToSelectedItems()
{
    const Objects& selected = selection();
    if (selected.empty() || !Camera::Main())
        return;
    standOver(getAverageWorldPosition(selected));
    const ObjectPlacedInLevel& first = *selected.front();
    // Several objects have no common rotation, so the handles then follow the world's axes.
    Self().SetRotation(selected.size() > 1            ? Quaternion()
                       : RespectObjectChildSelections ? first.GetSelectedChildOrRootTransform().Rotation()
                                                      : first.Rotation());
}

Vector3 LevelEditorTool::mostFacing(const std::vector<Vector3>& directions)
{
    const Vector3 ahead = Camera::Main()->Forward();
    Vector3 best;
    float least = std::numeric_limits<float>::max();
    for (const Vector3& direction : directions)
    {
        // Comparing absolute components makes a direction and its opposite equal, and the earlier
        // one wins a tie. For a view along (0, -0.8, 0.6), the Y axis differs by about 0.63 and
        // the Z axis by about 0.89, so Y is chosen.
        const Vector3 difference(std::abs(direction.X) - std::abs(ahead.X), std::abs(direction.Y) - std::abs(ahead.Y),
                                 std::abs(direction.Z) - std::abs(ahead.Z));
        if (difference.Length() < least)
            least = difference.Length(), best = direction;
    }
    return best;
}

std::optional<Vector3> LevelEditorTool::pointOn(const DragPlane& plane, Vector2 pixel)
{
    const Ray ray = Camera::Main()->RayThroughPixel(pixel);
    float distance;
    // The distance is read only if the ray meets the plane, since it has no value before.
    return RayMeetsPlane(ray, plane.Point, plane.Normal, distance) ? std::optional(ray.At(distance)) : std::nullopt;
}

void LevelEditorTool::changeSelected(const std::function<void(ObjectPlacedInLevel&)>& change) const
{
    bool hasChanged = false;
    // Goes through a copy, so the loop stays valid if a change alters the selection. The event is
    // sent once after all changes, and not at all if every object was restricted.
    for (const auto& placed : Objects(selection()))
    {
        if (!mayChange(*placed))
            continue;
        change(*placed);
        hasChanged = true;
    }
    if (hasChanged)
        DispatchEvent(GlobalEvents::LevelEditorItemMovedScaledOrRotated);
}

void LevelEditorTool::moveTo(ObjectPlacedInLevel& placed, const Vector3& position)
{
    placed.OnPositionAboutToChange();
    placed.Self().SetPosition(position);
    placed.OnPositionChanged();
}

void SelectTool::OnCreated()
{
    LevelEditorTool::OnCreated();
    LevelEditorToolManager::Instance()->OnSelectToolCreated(*this);
}

Rectangle* SelectTool::frame()
{
    const LevelEditorUI* screen = LevelEditorUI::Instance();
    return screen ? screen->SelectionFrame.Get() : nullptr;
}

// The larger of the two distances counts: 5 pixels both ways is still a click, while 6 pixels one
// way draws a frame.
bool SelectTool::isDrawn() const
{
    constexpr float least = 6; // so that a click with an unsteady hand does not draw a frame
    const Vector2 way = pointer() - _pressedAt;
    return _isPressed && std::max(std::abs(way.X), std::abs(way.Y)) >= least;
}

void SelectTool::drag()
{
    const Input& input = App::Current().Get<Input>();
    // A press that begins on the interface or on a handle belongs to that, so it starts no frame.
    // Once set, the flag lasts until stopToolDragging.
    if (input.MouseWentDown(0) && !input.IsHeld(Key::Space) && !IsPointerOverCanvas() &&
        !LevelEditorToolManager::Instance()->IsMouseOverAnyTool())
        _isPressed = true, _pressedAt = pointer();
    Rectangle* area = frame();
    if (!area)
        return;
    area->Self().SetActive(isDrawn());
    const Rectangle& screen = *area->Self().Parent()->Find<Rectangle>();
    // Both corners are converted into the parent's coordinates, so the parent needs a Rectangle.
    // If either fails to convert, the frame keeps its last place.
    const auto from = screen.FromScreen(_pressedAt), to = screen.FromScreen(pointer());
    if (!isDrawn() || !from || !to)
        return;
    // Taking the smaller corner and absolute sizes allows a drag in any direction.
    area->SetAnchoredPosition({std::min(from->X, to->X), std::min(from->Y, to->Y)});
    area->SetSize({std::abs(from->X - to->X), std::abs(from->Y - to->Y)});
}

void SelectTool::stopToolDragging()
{
    // Must be read before the flag is cleared, because isDrawn depends on it.
    const bool selects = isDrawn() && Camera::Main();
    _isPressed = false;
    if (Rectangle* area = frame())
        area->Self().SetActive(false);
    if (!selects)
        return;
    const Vector2 end = pointer();
    const Vector2 min(std::min(_pressedAt.X, end.X), std::min(_pressedAt.Y, end.Y)),
        max(std::max(_pressedAt.X, end.X), std::max(_pressedAt.Y, end.Y));
    LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
    Objects inside = placement.GetAllObjectsInLevelSameDifficultyGroup();
    std::erase_if(inside,
                  [&](const ObjectPlacedInLevel* placed)
                  {
                      const Bounds& box = placed->GetLocalBounds();
                      // The three bits of the number pick the smaller or larger value on each
                      // axis, so 5 means Min.X, Max.Y and Min.Z. One corner outside the frame is
                      // enough to leave the object out.
                      for (int corner = 0; corner < 8; ++corner)
                      {
                          const Vector3 at = Camera::Main()->ToPixels(placed->Self().PointToWorld(
                              {corner & 1 ? box.Min.X : box.Max.X, corner & 2 ? box.Min.Y : box.Max.Y,
                               corner & 4 ? box.Min.Z : box.Max.Z}));
                          if (at.X < min.X || at.Y < min.Y || at.X > max.X || at.Y > max.Y)
                              return true;
                      }
                      return !placed->Self().IsActive();
                  });
    // Without the key, the frame replaces the selection, so an empty frame clears it. With the
    // key, the objects are added.
    if (!InputManager::IsHoldingMultiSelectKey())
        placement.DeselectEverything();
    placement.SelectAll(inside);
}

// --- Handles ---

void ToolHandle::OnCreated()
{
    // The handle needs a MeshRenderer, whose material is remembered here as the one to return to
    // after highlighting.
    _renderer = Find<MeshRenderer>();
    _originalMaterial = _renderer->Material;
}

void ToolHandle::ResetMaterials()
{
    if (_renderer && _originalMaterial)
    {
        _renderer->Material = _originalMaterial;
        _isMouseOver = false;
    }
}

void ToolHandle::OnPointerOver()
{
    if (isToolDragging())
        return;
    // The interface covers the handle, so a highlight that is already showing is removed as well.
    if (LevelEditorTool::IsPointerOverCanvas())
        return ResetMaterials();
    _renderer->Material = highlight();
    _isMouseOver = true;
}

void ToolHandle::OnPointerExit()
{
    // A handle that is being dragged stays lit when the pointer leaves it, until ResetMaterials is
    // called later.
    if (!isToolDragging())
        ResetMaterials();
}

// Hides the handle within 3 degrees of the view in either sense, so 2 and 178 are both hidden. The
// highlight is reset first, so that a hidden handle does not still count as being under the
// pointer.
void ToolHandle::hideIfSeenAlong(const Vector3& direction)
{
    const float angle = AngleBetween(Camera::Main()->Forward(), direction);
    const bool isSeen = angle >= 3 && angle <= 177;
    if (!isSeen)
        ResetMaterials();
    Self().SetActive(isSeen);
}

} // namespace tarnwick
