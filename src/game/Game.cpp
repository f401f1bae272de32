/*
 * Registers the game's types and systems with one App, area by area, from the core and voxels
 * through weapons, robots and levels to the modes and the interface. Most steps need just the
 * registry app.Types; voxels, weapon kinds, robot characters and the game UI receive the whole
 * App, and the schema goes to the Session. Both programs call this once, after AddEngine and
 * before they load their first scene.
 */
#include "game/Game.h"
#include "ai/AiTypes.h"
#include "combat/effects/CombatEffectTypes.h"
#include "combat/projectiles/ProjectileTypes.h"
#include "combat/weapons/WeaponKind.h"
#include "combat/weapons/WeaponTypes.h"
#include "core/CoreTypes.h"
#include "editor/EditorTypes.h"
#include "engine/session/Session.h"
#include "flow/FlowTypes.h"
#include "level/LevelTypes.h"
#include "level/blocks/BlockTypes.h"
#include "level/hazards/HazardTypes.h"
#include "level/movers/MoverTypes.h"
#include "level/timeline/TimelineTypes.h"
#include "level/triggers/TriggerTypes.h"
#include "match/MatchTypes.h"
#include "modes/ModeTypes.h"
#include "net/schema/SchemaTypes.h"
#include "online/OnlineTypes.h"
#include "presentation/PresentationTypes.h"
#include "presentation/arena/ArenaTypes.h"
#include "presentation/audience/AudienceTypes.h"
#include "presentation/effects/EffectTypes.h"
#include "robot/body/RobotBodyTypes.h"
#include "robot/character/RobotCharacterTypes.h"
#include "robot/model/RobotModelTypes.h"
#include "story/StoryTypes.h"
#include "twitch/TwitchTypes.h"
#include "ui/GameUiTypes.h"
#include "upgrades/UpgradeTypes.h"
#include "voxel/VoxelTypes.h"

namespace tarnwick
{

void AddGame(App& app)
{
    // Lives until the function returns, so the App stays entered during all the steps below.
    App::Entered here(app);
    AddCoreTypes(app.Types);
    // The Session must already be in the App, so the engine has to be added first.
    AddSchema(app.Get<Session>());
    AddVoxels(app);
    AddWeaponTypes(app.Types);
    WeaponKinds::Read(app);
    AddProjectileTypes(app.Types);
    AddRobotModelTypes(app.Types);
    AddCombatEffectTypes(app.Types);
    AddRobotBodyTypes(app.Types);
    AddRobotCharacter(app);
    AddPresentationTypes(app.Types);
    AddEffectTypes(app.Types);
    AddArenaTypes(app.Types);
    AddAudienceTypes(app.Types);
    AddAiTypes(app.Types);
    AddHazardTypes(app.Types);
    AddMoverTypes(app.Types);
    AddTriggerTypes(app.Types);
    AddBlockTypes(app.Types);
    AddMatchTypes(app.Types);
    AddLevelTypes(app.Types);
    AddTimelineTypes(app.Types);
    AddFlowTypes(app.Types);
    AddUpgradeTypes(app.Types);
    AddEditorTypes(app.Types);
    AddStoryTypes(app.Types);
    AddOnlineTypes(app.Types);
    AddModeTypes(app.Types);
    AddTwitchTypes(app.Types);
    AddGameUi(app);
}

} // namespace tarnwick
