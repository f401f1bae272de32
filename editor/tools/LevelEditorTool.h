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

/// The handles of one tool. They stand over the selection, as large on the screen at any zoom, and are drawn by a
/// camera of their own above everything else.
class LevelEditorTool : public Component
{
public:
    using Objects = std::vector<Ref<ObjectPlacedInLevel>>;

    /// Orthographic; the handles hang below it.
    Ref<Camera> ToolCamera;
    LevelEditorToolType ToolType = LevelEditorToolType::DragFreely;
    /// At the underside of what is selected, not in its middle.
    bool CenterAtBottom = false;
    /// With a selected part of one object they follow that.
    bool RespectObjectChildSelections = false;

    static void Describe(TypeOf<LevelEditorTool>& type);

    /// Hides them.
    void OnCreated() override;
    void Refresh();
    void FinishDrag();
    virtual void Show();
    static bool IsPointerOverCanvas();

protected:
    /// A plane in which the pointer drags; without a normal it meets nothing.
    struct DragPlane
    {
        Vector3 Normal, Point;
    };

    virtual void refreshVisibility();
    bool mayChange(const ObjectPlacedInLevel& placed) const;
    /// No pause, no dialog.
    bool isActiveTool() const;
    void showIf(bool isWanted);
    /// As far as the pointer has come in this frame.
    virtual void drag() {}
    virtual void stopToolDragging() {}
    virtual void onToolDisabled() {}
    virtual void synchPositionToSelectedItems();
    virtual Vector3 getAverageWorldPosition(const Objects& selectedSceneObjects) const;

    static const Objects& selection();
    static Vector2 pointer();
    void standOver(const Vector3& point);
    /// Of several, that which faces the eye most; zero for none.
    static Vector3 mostFacing(const std::vector<Vector3>& directions);
    static std::optional<Vector3> pointOn(const DragPlane& plane, Vector2 pixel);
    /// Changes all selected objects but those that forbid this tool, and tells the rest of the editor.
    void changeSelected(const std::function<void(ObjectPlacedInLevel&)>& change) const;
    static void moveTo(ObjectPlacedInLevel& placed, const Vector3& position);
};

/// Nothing moves by accident: a click selects, and so does a frame drawn round things.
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

/// A part of the editor's tools that the pointer can take hold of; it lights up below the pointer.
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
    /// Meanwhile no handle changes its look.
    virtual bool isToolDragging() const = 0;
    virtual const std::shared_ptr<Material>& highlight() const = 0;
    virtual void take() = 0;
    /// Nobody can drag along the view.
    void hideIfSeenAlong(const Vector3& direction);

private:
    Ref<MeshRenderer> _renderer;
    std::shared_ptr<Material> _originalMaterial;
    bool _isMouseOver = false;
};

} // namespace tarnwick
