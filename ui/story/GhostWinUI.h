#pragma once

#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// The screen after a human has escaped: first only what the ghost says, then the ways on.
class GhostWinUI : public InteractableBehaviour
{
public:
    /// Wants the pointer while it is active.
    Ref<Object> ContinuePanel;

    static void Describe(TypeOf<GhostWinUI>& type);

    void ShowSubtitles();
    void ShowContinue();

    void OnMainMenuClicked();
    void OnContinueButtonClicked();
    void OnFeedbackButtonClicked();
};

} // namespace tarnwick
