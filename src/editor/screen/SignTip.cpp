/*
 * Shows the control's text as a tip when a mouse enters it, and remembers this so that hide() only
 * withdraws a tip this component has shown.
 */
#include "editor/screen/SignTip.h"
#include "editor/LevelEditorUI.h"
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

void SignTip::OnPointerEnter(const PointerEvent& event)
{
    LevelEditorUI* screen = LevelEditorUI::Instance();
    if (!screen || !event.IsMouse())
        return;
    screen->ShowTip(*Find<Rectangle>(), Text);
    _isShown = true;
}

void SignTip::hide()
{
    if (std::exchange(_isShown, false))
        if (LevelEditorUI* screen = LevelEditorUI::Instance())
            screen->HideTip();
}

} // namespace tarnwick
