#include "match/CharacterNameTagManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "robot/character/Character.h"
#include "story/CutSceneManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "ui/GameUIRoot.h"
#include "ui/match/EnemyNameTag.h"

namespace tarnwick
{

namespace
{
bool mayGetNameTag(const Character* robot)
{
    return robot && robot->IsAlive() && !robot->IsDetached() && !robot->HasLocalControl() &&
           !robot->State()->IsAIControlled && !robot->HasNameTag() && !CutSceneManager::Instance()->IsInCutscene();
}
} // namespace

void CharacterNameTagManager::Describe(TypeOf<CharacterNameTagManager>& type)
{
    type.Field("HideNameTagsAtDistance", &CharacterNameTagManager::HideNameTagsAtDistance);
}

void CharacterNameTagManager::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::CharacterGotPlayFabID, this,
                            &CharacterNameTagManager::onCharacterGotPlayFabID);
    events.AddEventListener(GlobalEvents::MultiplayerPlayerNameChanged, this,
                            &CharacterNameTagManager::onPlayerNameChanged);
    events.AddEventListener(GlobalEvents::MultiplayerPlayerInfoStateAdded, this,
                            &CharacterNameTagManager::onPlayerAdded);
    events.AddEventListener(GlobalEvents::CutsceneExited, this, &CharacterNameTagManager::onCutsceneExited);
}

void CharacterNameTagManager::onCharacterGotPlayFabID(Character* character)
{
    if (!character->GetPlayFabID().empty())
        updateNameTag(*character);
}

void CharacterNameTagManager::onPlayerNameChanged(PlayerInfoState* player)
{
    if (Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(player->PlayFabID))
        updateNameTag(*robot);
}

void CharacterNameTagManager::onPlayerAdded(MultiplayerPlayerInfoState* player)
{
    onPlayerNameChanged(player->State());
}

/// Creates the name tags again, because the cutscene has removed them.
void CharacterNameTagManager::onCutsceneExited()
{
    for (const Ref<Character>& robot : CharacterTracker::Instance()->GetAllLivingCharacters())
        onCharacterGotPlayFabID(robot);
}

void CharacterNameTagManager::updateNameTag(Character& character)
{
    if (!GameModeManager::IsMultiplayer() || TheSession().IsServer())
        return;
    MultiplayerPlayerInfoManager::Instance()->TryGetDisplayName(
        character.GetPlayFabID(), Callback<const std::string&>(*this,
                                                               [this, robot = Ref(character)](const std::string& name)
                                                               {
                                                                   if (!name.empty() && robot && !robot->HasNameTag())
                                                                       Start(createNameTag(robot, name));
                                                               }));
}

Routine CharacterNameTagManager::createNameTag(Ref<Character> character, std::string name)
{
    co_await Seconds(1);
    GameUIRoot* panels = GameUIRoot::Instance();
    if (!panels || !mayGetNameTag(character))
        co_return;
    Object& tag = *TwitchEnemySpawnManager::Instance()->TwitchEnemyNameTagPool.InstantiateNewObject();
    tag.SetParent(&panels->Self(), Keep::LocalPose);
    tag.MakeFirst();
    tag.Find<EnemyNameTag>()->Initialize(*character, name,
                                         {.ForceEnemyColor = !GameModeManager::IsCoop(),
                                          .HideAtDistance = HideNameTagsAtDistance,
                                          .HideIfNotVisible = true});
    character->SetHasNameTag(true);
}

} // namespace tarnwick
