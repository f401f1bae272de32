#pragma once
#include "engine/ui/TextInput.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Asks an author of levels for the name of a speech sequence.
class SpeechSequenceSelectorUI : public GamePanel
{
public:
    Ref<TextInput> SequenceIDInput;
    /// Says what is wrong with it.
    Ref<Label> ValidationText;

    static void Describe(TypeOf<SpeechSequenceSelectorUI>& type);
    void Show(Callback<const std::string&> selectedCallback);
    /// Stays open while there is no such sequence.
    void OnSelectClicked();

private:
    Callback<const std::string&> _selectedCallback;
};

} // namespace tarnwick
