#pragma once
#include "level/timeline/LevelEditorAnimationManager.h"

namespace tarnwick
{

/// Which of the level's animations is being edited, and all that is done to it.
inline LevelEditorAnimationManager& TheAnimations() { return *LevelEditorAnimationManager::Instance(); }

} // namespace tarnwick
