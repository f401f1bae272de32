/*
 * Checks a typed sequence name against the speech manager and hands a valid one to the callback
 * given to Show. An unknown name leaves the callback in place for another try.
 */
#include "ui/editor/SpeechSequenceSelectorUI.h"
#include "presentation/speech/SpeechAudioManager.h"

namespace tarnwick
{

void SpeechSequenceSelectorUI::Describe(TypeOf<SpeechSequenceSelectorUI>& type)
{
    type.Base<GamePanel>();
    type.Field("SequenceIDInput", &SpeechSequenceSelectorUI::SequenceIDInput);
    type.Field("ValidationText", &SpeechSequenceSelectorUI::ValidationText);
    type.Method("OnSelectClicked", &SpeechSequenceSelectorUI::OnSelectClicked);
}

void SpeechSequenceSelectorUI::Show(Callback<const std::string&> selectedCallback)
{
    Self().SetActive(true);
    _selectedCallback = std::move(selectedCallback);
    SequenceIDInput->SetText("");
    ValidationText->Text.clear();
}

void SpeechSequenceSelectorUI::OnSelectClicked()
{
    const std::string sequenceID = SequenceIDInput->Text();
    if (!SpeechAudioManager::Instance()->GetSequence(sequenceID))
    {
        ValidationText->Text = "Speech Sequence not found!";
        return;
    }
    // The member is emptied before the call, so one Show gives at most one answer. Hide comes
    // afterwards and would also close a panel reopened by the callback.
    std::exchange(_selectedCallback, {})(sequenceID);
    Hide();
}

} // namespace tarnwick
