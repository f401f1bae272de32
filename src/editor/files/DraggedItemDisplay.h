#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class Rectangle;

/// Shows the name of whatever is being dragged out of a list, next to the pointer.
class DraggedItemDisplay final : public GamePanel
{
public:
    Ref<Label> DraggedTitleLabel;

    static void Describe(TypeOf<DraggedItemDisplay>& type);

    void Show();

    void OnFrame() override;

private:
    Ref<Rectangle> _parentTransform, _rectTransform;
};

} // namespace tarnwick
