#include "editor/screen/ResizablePanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/input/Input.h"
#include "ui/UIManager.h"

namespace tarnwick
{

namespace
{
struct KeptSize
{
    std::optional<float> Width, Height;
};

/// Keyed by the name of the panel.
struct KeptSizes
{
    std::map<std::string, KeptSize> Panels;
};

KeptSize& keptSizeOf(const ResizablePanel& panel) { return App::Current().Kept<KeptSizes>().Panels[panel.Name()]; }
} // namespace

void ResizablePanel::Describe(TypeOf<ResizablePanel>& type)
{
    type.Field("PreserveAspectRatio", &ResizablePanel::PreserveAspectRatio);
    type.Field("CanResizeViewport", &ResizablePanel::CanResizeViewport);
    type.Field("ResizedCallback", &ResizablePanel::ResizedCallback);
    type.Field("MaxHeight", &ResizablePanel::MaxHeight);
    type.Field("MaxWidth", &ResizablePanel::MaxWidth);
    type.Field("MinHeight", &ResizablePanel::MinHeight).AtLeast(1);
    type.Field("MinWidth", &ResizablePanel::MinWidth).AtLeast(1);
}

void ResizablePanel::StartDragging(bool dragX, bool dragY, bool dragUp, bool dragRight)
{
    _isDraggingWidth = dragX, _isDraggingHeight = dragY, _isDraggingUp = dragUp, _isDraggingRight = dragRight;
    _mouseStartPosition = UIManager::Instance()->GetUIRootAnchoredPositionFromMousePosition();
    _sizeWhenStartedDragging = Find<Rectangle>()->Size();
}

void ResizablePanel::OnStarted()
{
    const KeptSize& kept = keptSizeOf(*this);
    Rectangle& frame = *Find<Rectangle>();
    if (kept.Width)
        frame.SetWidth(*kept.Width);
    if (kept.Height)
        frame.SetHeight(*kept.Height);
    if (kept.Width || kept.Height)
        CallAll(ResizedCallback);
}

void ResizablePanel::OnFrame()
{
    if (!_isDraggingWidth && !_isDraggingHeight)
        return;
    if (!App::Current().Get<Input>().IsMouseHeld(0))
    {
        _isDraggingWidth = _isDraggingHeight = false;
        return;
    }
    const Vector2 pointer = UIManager::Instance()->GetUIRootAnchoredPositionFromMousePosition();
    const Vector2 outwards(_isDraggingRight ? 1.0f : -1.0f, _isDraggingUp ? 1.0f : -1.0f);
    const auto [width, height] = _sizeWhenStartedDragging;
    Vector2 growth((pointer.X - _mouseStartPosition.X) * outwards.X, (pointer.Y - _mouseStartPosition.Y) * outwards.Y);
    if (PreserveAspectRatio && width > 0 && height > 0)
    {
        if (std::abs(growth.Y * width) > std::abs(growth.X * height))
            growth.X = width * growth.Y / height;
        else
            growth.Y = height * growth.X / width;
    }
    const auto within = [](float length, float least, float most)
    { return std::max(least, most > 0 ? std::min(length, most) : length); };
    Rectangle& frame = *Find<Rectangle>();
    KeptSize& kept = keptSizeOf(*this);
    if (_isDraggingWidth)
        frame.SetWidth(*(kept.Width = within(width + growth.X, MinWidth, MaxWidth)));
    if (_isDraggingHeight)
        frame.SetHeight(*(kept.Height = within(height + growth.Y, MinHeight, MaxHeight)));
    if (CanResizeViewport)
        _mouseStartPosition = pointer - Vector2(growth.X * outwards.X, growth.Y * outwards.Y);
    CallAll(ResizedCallback);
    DispatchEvent(GlobalEvents::LevelEditorResizablePanelResized);
}

void ResizeHandle::Describe(TypeOf<ResizeHandle>& type)
{
    type.Field("MouseOverColor", &ResizeHandle::MouseOverColor);
    type.Field("MouseOutColor", &ResizeHandle::MouseOutColor);
    type.Field("DragX", &ResizeHandle::DragX);
    type.Field("DragY", &ResizeHandle::DragY);
    type.Field("DragUp", &ResizeHandle::DragUp);
    type.Field("DragRight", &ResizeHandle::DragRight);
    type.Field("TargetPanel", &ResizeHandle::TargetPanel);
    type.Field("MouseOverImage", &ResizeHandle::MouseOverImage);
}

} // namespace tarnwick
