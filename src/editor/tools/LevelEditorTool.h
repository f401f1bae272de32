#pragma once
#include "editor/LevelEditorToolManager.h"
#include "engine/render/Camera.h"
#include "engine/ui/PointerReceiver.h"

namespace tarnwick
{

class Material;
class MeshRenderer;
class ObjectPlacedInLevel;
class Rectangle;

/// The handles of a tool. They are placed over the selection, have the same size on the screen at any zoom, and are
/// drawn by their own camera on top of everything else.
class LevelEditorTool : public Component
{
public:
    using Objects = std::vector<Ref<ObjectPlacedInLevel>>;

    /// Orthographic. The handles are its children.
    Ref<Camera> ToolCamera;
    LevelEditorToolType ToolType = LevelEditorToolType::DragFreely;
    /// If true, the handles are at the bottom of the selection instead of its centre.
    bool CenterAtBottom = false;
    /// If true, and a part of a single object is selected, the handles follow that part.
    bool RespectObjectChildSelections = false;

    static void Describe(TypeOf<LevelEditorTool>& type);

    /// Hides the handles.
    void OnCreated() override;
    void Refresh();
    void FinishDrag();
    virtual void Show();
    static bool IsPointerOverCanvas();

protected:
    /// The plane in which the pointer drags. Without a normal, nothing intersects it.
    struct DragPlane
    {
        Vector3 Normal, Point;
    };

    virtual void refreshVisibility();
    bool mayChange(const ObjectPlacedInLevel& placed) const;
    /// Also false while the game is paused or a dialog is open.
    bool isActiveTool() const;
    void showIf(bool isWanted);
    /// Applies the pointer's movement in this frame.
    virtual void drag() {}
    virtual void stopToolDragging() {}
    virtual void onToolDisabled() {}
    virtual void synchPositionToSelectedItems();
    virtual Vector3 getAverageWorldPosition(const Objects& selectedSceneObjects) const;

    static const Objects& selection();
    static Vector2 pointer();
    void standOver(const Vector3& point);
    /// The direction that faces the camera most. Zero if there are none.
    static Vector3 mostFacing(const std::vector<Vector3>& directions);
    static std::optional<Vector3> pointOn(const DragPlane& plane, Vector2 pixel);
    /// Applies the change to all selected objects except those that restrict this tool, and notifies the rest of the
    /// editor.
    void changeSelected(const std::function<void(ObjectPlacedInLevel&)>& change) const;
    static void moveTo(ObjectPlacedInLevel& placed, const Vector3& position);
};

/// A tool that moves nothing, to avoid accidents. A click selects an object, and a drag selects everything inside a
/// frame.
class SelectTool : public LevelEditorTool
{
public:
    static void Describe(TypeOf<SelectTool>& type) { type.Base<LevelEditorTool>(); }
    void OnCreated() override;

private:
    void refreshVisibility() override { showIf(isActiveTool()); }
    void drag() override;
    void stopToolDragging() override;
    static Rectangle* frame();
    bool isDrawn() const;

    bool _isPressed = false;
    Vector2 _pressedAt;
};

/// A part of a tool that the pointer can grab. It lights up under the pointer.
class ToolHandle : public Component, public WorldPointerReceiver
{
public:
    void OnCreated() override;
    bool IsMouseOverTool() const { return _isMouseOver; }
    void ResetMaterials();

    void OnPointerEnter() override { OnPointerOver(); }
    void OnPointerOver() override;
    void OnPointerExit() override;
    void OnPointerDown() override { take(); }

protected:
    /// While true, handles keep their appearance.
    virtual bool isToolDragging() const = 0;
    virtual const std::shared_ptr<Material>& highlight() const = 0;
    virtual void take() = 0;
    /// Hides the handle while it points along the view, because it cannot be dragged then.
    void hideIfSeenAlong(const Vector3& direction);

private:
    Ref<MeshRenderer> _renderer;
    std::shared_ptr<Material> _originalMaterial;
    bool _isMouseOver = false;
};

} // namespace tarnwick
