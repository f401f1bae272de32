#pragma once
#include "engine/ui/Image.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/BoundCall.h"

namespace tarnwick
{

/// A panel whose edges can be dragged; see ResizeHandle. It sends "LevelEditorResizablePanelResized" throughout the
/// drag, and keeps its size until the program ends.
class ResizablePanel : public Component
{
public:
    bool PreserveAspectRatio = false;
    /// Set this if the panel's size affects the pointer's position. The drag then continues from the new position.
    bool CanResizeViewport = false;
    std::vector<BoundCall> ResizedCallback;
    /// There is no limit if these are 0 or less.
    float MaxHeight = -1, MaxWidth = -1;
    float MinHeight = 1, MinWidth = 1;

    static void Describe(TypeOf<ResizablePanel>& type);

    /// Continues until the left mouse button is released. `dragUp` and `dragRight` select the edges that follow the
    /// pointer.
    void StartDragging(bool dragX, bool dragY, bool dragUp, bool dragRight);
    void OnStarted() override;
    void OnFrame() override;

private:
    bool _isDraggingWidth = false, _isDraggingHeight = false, _isDraggingUp = false, _isDraggingRight = false;
    Vector2 _mouseStartPosition, _sizeWhenStartedDragging;
};

/// An edge or corner of a ResizablePanel that can be dragged.
class ResizeHandle : public Component, public PointerReceiver
{
public:
    Colour MouseOverColor = Colour::White(), MouseOutColor = Colour::White();
    bool DragX = false, DragY = false, DragUp = false, DragRight = false;
    Ref<ResizablePanel> TargetPanel;
    Ref<Image> MouseOverImage;

    static void Describe(TypeOf<ResizeHandle>& type);

    void OnStarted() override { OnMouseOut(); }
    void OnMouseOver() { MouseOverImage->Tint = MouseOverColor; }
    void OnMouseOut() { MouseOverImage->Tint = MouseOutColor; }
    void OnMouseDown() { TargetPanel->StartDragging(DragX, DragY, DragUp, DragRight); }

    void OnPointerEnter(const PointerEvent&) override { OnMouseOver(); }
    void OnPointerExit(const PointerEvent&) override { OnMouseOut(); }
    void OnPointerDown(const PointerEvent& event) override
    {
        if (event.Button == 0)
            OnMouseDown();
    }
};

} // namespace tarnwick
