#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Knows the tags by which a level chooses its commentary.
class LevelEditorDialogueManager : public Singleton<LevelEditorDialogueManager>
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
