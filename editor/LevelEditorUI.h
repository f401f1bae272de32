#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class SpeechSequenceSelectorUI;

/// The editor's screen.
class LevelEditorUI : public Singleton<LevelEditorUI>
{
public:
    /// Holds the labels that float over placed objects.
    Ref<Object> FloatingTextLayoutContainer;
    Ref<SpeechSequenceSelectorUI> SpeechSequenceSelector;

    /// One that asks before something is deleted or left unsaved.
    bool AreAnyDialogsOpen() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
