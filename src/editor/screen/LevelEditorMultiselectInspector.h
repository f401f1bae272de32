#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Label;

/// The editor's options for several selected objects: align, distribute and chain. Left, right, top and bottom refer to
/// the screen.
class LevelEditorMultiselectInspector : public Component
{
public:
    Ref<Label> NameLabel;

    static void Describe(TypeOf<LevelEditorMultiselectInspector>& type);

    /// Called when the editor's screen is shown.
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
