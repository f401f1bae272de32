#pragma once
#include "level/timeline/LevelEditorAnimationManager.h"

namespace tarnwick
{

/// Knows which of the level's animations is being edited, and carries out all changes to it.
inline LevelEditorAnimationManager& TheAnimations() { return *LevelEditorAnimationManager::Instance(); }

} // namespace tarnwick
