#include "twitch/TwitchCheerAwardPresentation.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/input/TweenMover.h"
#include "engine/ui/Image.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/Character.h"
#include "twitch/TwitchCheeringManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchSpawnPlaces.h"
#include "twitch/TwitchSpawnRequestReference.h"

namespace tarnwick
{

namespace
{
/// Where the robot has died. If it has fallen out of the arena, nobody would see the award there, and an ally would
/// fall to its death as well, so this returns a place near the player.
Vector3 placeOfAward(const Character& robot)
{
    constexpr float belowUpgradeRoom = -40, nearPlayer = 15;
    const Vector3 place = robot.Position();
    if (place.Y > belowUpgradeRoom)
        return place;
    return TwitchSpawnArea::RandomPlace(TwitchEnemySpawnManager::Instance()->ReinforcementSpawnArea, nearPlayer)
        .value_or(place);
}
} // namespace

void TwitchCheerAwardPresentation::Describe(TypeOf<TwitchCheerAwardPresentation>& type)
{
    using T = TwitchCheerAwardPresentation;
    type.Field("TimeToLive", &T::TimeToLive);
    type.Field("SpriteRenderer", &T::SpriteRenderer);
    type.Field("MoveHash", &T::MoveHash);
    type.Field("ScaleHash", &T::ScaleHash);
    type.Field("MoveDistance", &T::MoveDistance);
    type.Field("WaitBetweenSprites", &T::WaitBetweenSprites).AtLeast(0.01);
    type.Field("StartScale", &T::StartScale);
}

void TwitchCheerAwardPresentation::StartPresentation(const std::shared_ptr<Sprite>& imageSprite,
                                                     TwitchCheerAwardType awardType,
                                                     const TwitchSpawnRequest& spawnRequest,
                                                     const std::string& dialogueID,
                                                     const std::optional<ChatEmote>& emoteData)
{
    _timeElapsed = 0;
    _winningSprite = imageSprite;
    _awardType = awardType;
    _spawnRequest = spawnRequest;
    _dialogueID = dialogueID;
    _emoteData = emoteData;
    _allPossibleSprites = TwitchCheeringManager::Instance()->GetAllCheerRewardSprites();
    SpriteRenderer->Self().SetActive(false);

    TweenMover& mover = *Find<TweenMover>();
    Self().SetLocalScale({StartScale, StartScale, StartScale});
    mover.ScaleTo({1, 1, 1}, ScaleHash);
    mover.MoveTo(Position() + MoveDistance, MoveHash, {this, &TwitchCheerAwardPresentation::onMoveCompleted});
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->CheerRewardSelection);
}

void TwitchCheerAwardPresentation::OnFrame()
{
    _timeElapsed += Time().Delta;
    if (!_allPossibleSprites.empty())
    {
        const auto shown = static_cast<size_t>(std::rint(_timeElapsed / WaitBetweenSprites));
        SpriteRenderer->Sprite = _allPossibleSprites[shown % _allPossibleSprites.size()];
        SpriteRenderer->Self().SetActive(true);
    }
    if (_timeElapsed > TimeToLive)
        Self().Destroy();
}

void TwitchCheerAwardPresentation::onMoveCompleted()
{
    TwitchCheeringManager& cheers = *TwitchCheeringManager::Instance();
    if (!cheers.FinishAward(_spawnRequest))
        return Self().Destroy();
    if (cheers.ShouldWeightBeZero(_awardType)) // meanwhile, the fight has been won or the player has died
        if (const TwitchCheerAward* other = WeightedRandomPicker::PickFromList(cheers.AwardData))
        {
            _winningSprite = other->ImageSprite;
            _awardType = other->AwardType;
            _dialogueID = other->DialogueID;
        }
    _allPossibleSprites.clear();
    SpriteRenderer->Sprite = _winningSprite;
    SpriteRenderer->Self().SetActive(true);
    SpeechAudioManager::Instance()->PlayOneOffAudioClip(_dialogueID, 0);
    cheers.ApplyCheerAward(_awardType, Position(), _spawnRequest ? _spawnRequest->UserName : std::string(), _emoteData);
}

void AwardCheerPresentOnDeath::OnStarted()
{
    if (Character* robot = FindAbove<Character>())
        robot->AddDeathListener({this, &AwardCheerPresentOnDeath::onDeath});
}

void AwardCheerPresentOnDeath::onDeath()
{
    if (!GameModeManager::IsTwitchMode())
        return; // in other modes, it is an ally that the level contains, and nobody has cheered
    if (const GameFlowManager& game = *GameFlowManager::Instance(); game.HasWonRound() || game.HasLostRound())
        return; // it left its award at the victory, or comes again after the defeat
    const Character& robot = *FindAbove<Character>();
    const TwitchSpawnRequestReference* reference = robot.Find<TwitchSpawnRequestReference>();
    TwitchCheeringManager::Instance()->CreateCheerAwardPresentation(placeOfAward(robot),
                                                                    reference ? reference->Request : nullptr);
}

} // namespace tarnwick
