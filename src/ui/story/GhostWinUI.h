#pragma once

#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

/// The screen after a human has escaped. At first it shows only the ghost's subtitles, and then the buttons.
class GhostWinUI : public InteractableBehaviour
{
public:
    /// The pointer is needed while this is shown.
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
