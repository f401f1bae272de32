#include "story/StoryTypes.h"
#include "story/CutSceneManager.h"
#include "story/GarbagePusher.h"
#include "story/GarbageTarget.h"

namespace tarnwick
{

void AddStoryTypes(Types& types) { types.Add<CutSceneManager, GarbagePusher, GarbageTarget>(); }

} // namespace tarnwick
