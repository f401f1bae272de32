#include "ui/match/EnemyNameTag.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/ui/FollowWorldPosition.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "robot/character/Character.h"
#include "story/CutSceneManager.h"
#include "twitch/TwitchAudienceEmoteManager.h"
#include "twitch/TwitchAudienceEmoteSprite.h"
#include "ui/widgets/PlatformIcon.h"

namespace tarnwick
{

void EnemyNameTag::Describe(TypeOf<EnemyNameTag>& type)
{
    using T = EnemyNameTag;
    type.Field("NameText", &T::NameText);
    type.Field("AllyText", &T::AllyText);
    type.Field("BitsSpentText", &T::BitsSpentText);
    type.Field("Bits1Image", &T::Bits1Image);
    type.Field("Bits100Image", &T::Bits100Image);
    type.Field("Bits1000Image", &T::Bits1000Image);
    type.Field("Bits5000Image", &T::Bits5000Image);
    type.Field("Bits10000Image", &T::Bits10000Image);
    type.Field("PlatformIcon", &T::PlatformIcon);
    type.Field("EmoteSprite", &T::EmoteSprite);
    type.Field("AllyColor", &T::AllyColor);
    type.Field("EnemyColor", &T::EnemyColor);
}

// --- Setting it up ---

void EnemyNameTag::Initialize(Character& character, const std::string& userName,
                              const EnemyNameTagConfig& enemyNameTagConfig)
{
    ++_use;
    _character = character;
    _followWorldTransform = Find<FollowWorldTransform>();
    Object* attached = character.GetNameTagAttachOverride();
    _followWorldTransform->TargetTransform = attached ? attached : &character.Self();
    _followWorldTransform->HideAtDistance = enemyNameTagConfig.HideAtDistance;
    _followWorldTransform->HideIfNotVisible = enemyNameTagConfig.HideIfNotVisible;
    TwitchAudienceEmoteManager::Instance()->OnEnemyNameTagCreated(userName, *this);
    refreshHidden();
    EmoteSprite->Self().SetActive(false);
    setColour(enemyNameTagConfig);
    showBits(enemyNameTagConfig.BitsSpent);
    showPlayer(userName);
}

void EnemyNameTag::setColour(const EnemyNameTagConfig& config)
{
    const bool isAlly = !config.IsCheerBot && !GameModeManager::IsCoop() && _character->IsPlayerTeam;
    AllyText->Self().SetActive(isAlly && !config.ForceEnemyColor);
    NameText->Tint = config.ForceEnemyColor                ? EnemyColor
                     : config.IsCheerBot                   ? Colour::White()
                     : isAlly || GameModeManager::IsCoop() ? AllyColor
                                                           : EnemyColor;
}

void EnemyNameTag::showBits(int bitsSpent)
{
    BitsSpentText->Self().SetActive(bitsSpent > 0);
    if (bitsSpent > 0)
        BitsSpentText->Text = std::to_string(bitsSpent);
    const std::pair<Image*, int> badges[] = {
        {Bits10000Image, 10000}, {Bits5000Image, 5000}, {Bits1000Image, 1000}, {Bits100Image, 100}, {Bits1Image, 1}};
    const auto* earned = std::ranges::find_if(badges, [&](const auto& badge) { return bitsSpent >= badge.second; });
    for (const auto& badge : badges)
        badge.first->Self().SetActive(&badge == earned);
}

void EnemyNameTag::showPlayer(const std::string& userName)
{
    const std::string playFabID = _character->GetPlayFabID();
    MultiplayerPlayerInfoState* player =
        playFabID.empty() ? nullptr : MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(playFabID);
    const bool isKnown = player && !player->IsDetached();
    PlatformIcon->Self().SetActive(isKnown);
    NameText->Text = isKnown ? std::string() : userName;
    if (!isKnown)
        return;
    PlatformIcon->Initialize(playFabID, player->State()->PlatformID.As<LoginIdentityProvider>());
    player->GetOrPrepareSafeDisplayName(Callback<const std::string&>(*this,
                                                                     [this, use = _use](const std::string& name)
                                                                     {
                                                                         if (use == _use)
                                                                             NameText->Text = name;
                                                                     }));
}

void EnemyNameTag::ActivateEmoteSprite(const std::shared_ptr<Sprite>& spriteImage)
{
    EmoteSprite->Self().SetActive(true);
    EmoteSprite->OnSpriteLoaded(spriteImage);
    EmoteSprite->StartAnimating();
    _endOfEmote = Time().Now + TwitchAudienceEmoteManager::Instance()->EmoteTimeToLive;
}

// --- Later ---

void EnemyNameTag::refreshHidden()
{
    const bool hidesAll = GameModeManager::IsMultiplayer() && !GameModeManager::ShouldCreateNameTagsForOtherPlayers();
    _followWorldTransform->SetForceHidden(hidesAll || _character->IsBeingSpectated());
}

void EnemyNameTag::OnFrame()
{
    if (Time().Now >= _endOfEmote)
        EmoteSprite->Self().SetActive(false);
    if (_character && _character->IsAlive() && !CutSceneManager::Instance()->IsInCutscene())
        return refreshHidden();
    if (_character)
        _character->SetHasNameTag(false); // the robot may get a new tag after the cutscene
    TwitchAudienceEmoteManager::Instance()->OnEnemyNameTagDestroyed(NameText->Text, *this);
    ++_use;
    Find<PooledTemplateReference>()->DestroyOrReturnToPool();
}

} // namespace tarnwick
