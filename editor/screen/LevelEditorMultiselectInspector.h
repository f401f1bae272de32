#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Label;

/// What the editor offers for several selected objects: to align, to spread and to chain them. Left, right, top and
/// bottom are those of the screen.
class LevelEditorMultiselectInspector : public Component
{
public:
    Ref<Label> NameLabel;

    static void Describe(TypeOf<LevelEditorMultiselectInspector>& type);

    /// When the editor's screen is shown.
    void Initialize();

    void OnAlignLeftButtonDown();
    void OnAlignHorizontalCenterButtonDown();
    void OnAlignRightButtonDown();
    void OnAlignTopButtonDown();
    void OnAlignVerticalCenterButtonDown();
    void OnAlignBottomButtonDown();
    void OnDistributeHorizontalButtonDown();
    void OnDistributeVerticalButtonDown();
    void OnChainLeftButtonDown();
    void OnChainHorizontalCenterButtonDown();
    void OnChainRightButtonDown();
    void OnChainTopButtonDown();
    void OnChainVerticalCenterButtonDown();
    void OnChainBottomButtonDown();

private:
    void refreshVisibility();

    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
