#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"

namespace tarnwick
{

class Character;
class GenericKeyboardHint;

/// Fires when a player presses the use key nearby. A hint tells this peer's own player about it.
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
    using LevelEditorBaseTrigger::OnEvent;
    void OnEvent(TriggerActivatedEvent& event) override;
    void OnDisabled() override;

protected:
    void addEventListeners() override;

private:
    bool isReadyFor(const Character* player) const;
    void useBy(const Character* player);
    void rest();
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
