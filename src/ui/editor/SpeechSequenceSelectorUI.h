#pragma once
#include "engine/ui/TextInput.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Asks a level author for the name of a speech sequence.
class SpeechSequenceSelectorUI : public GamePanel
{
public:
    Ref<TextInput> SequenceIDInput;
    /// Says what is wrong with the name.
    Ref<Label> ValidationText;

    static void Describe(TypeOf<SpeechSequenceSelectorUI>& type);
    void Show(Callback<const std::string&> selectedCallback);
    /// Keeps the panel open if there is no such sequence.
    void OnSelectClicked();

private:
    Callback<const std::string&> _selectedCallback;
};

} // namespace tarnwick
