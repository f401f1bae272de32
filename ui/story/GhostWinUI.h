#pragma once

#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// The screen after a human has escaped: first only what the ghost says, then the ways on.
class GhostWinUI : public InteractableBehaviour
{
public:
    /// Needs the pointer.
    Ref<Object> ContinuePanel;

    static void Describe(TypeOf<GhostWinUI>& type);

    void ShowSubtitles();
    void ShowContinue();
    bool NeedsPointer() const override;

    void OnMainMenuClicked();
    void OnContinueButtonClicked();
    void OnFeedbackButtonClicked();
};

} // namespace tarnwick
