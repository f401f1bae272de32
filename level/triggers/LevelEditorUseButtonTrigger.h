#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"

namespace tarnwick
{

class GenericKeyboardHint;

/// Fires when the player presses the use key nearby. A hint tells the player about it.
class LevelEditorUseButtonTrigger : public LevelEditorBaseTrigger
{
public:
    /// The text of the hint: an id in the string tables, or the text itself.
    std::string Description;
    float ActivationDistance = 0;
    /// Seconds.
    float WaitBetweenActivations = 0;
    float HintScale = 1;
    /// Also works while the player's input is disabled.
    bool IgnoreInputDisabled = false;
    Ref<GenericKeyboardHint> KeyboardHintTemplate;
    /// Seconds.
    float WaitBetweenHintRefreshes = 0;
    /// Shows in the editor how near the player must be.
    Ref<Object> RangePreviewSphereTemplate;

    static void Describe(TypeOf<LevelEditorUseButtonTrigger>& type);
    void OnStarted() override;
    void OnFrame() override;
    void OnDisabled() override;

protected:
    void addEventListeners() override;

private:
    bool isActivatable() const;
    void use();
    void showHint();
    void hideHint();
    // In the editor.
    void onSelectionChanged();
    void onValueChanged(const std::string& fieldName);
    void flashRange();

    Ref<GenericKeyboardHint> _keyboardHint;
    double _timeToRefreshHint = 0;
    Ref<Object> _rangePreviewSphere;
    double _timeToActivateAgain = 0;
};

} // namespace tarnwick
