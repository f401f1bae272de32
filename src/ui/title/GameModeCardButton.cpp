#include "ui/title/GameModeCardButton.h"

#include "core/localization/LocalizationManager.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Ease.h"
#include "engine/animation/Tween.h"
#include "engine/base/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/UIColorSwapper.h"

namespace tarnwick
{

void GameModeCardData::Describe(TypeOf<GameModeCardData>& type)
{
    using T = GameModeCardData;
    type.Field("NameOfMode", &T::NameOfMode);
    type.Field("Description", &T::Description);
    type.Field("ClickedCallback", &T::ClickedCallback);
    type.Field("ThumbnailSprite", &T::ThumbnailSprite);
    type.Field("DisableOnConsoles", &T::DisableOnConsoles);
}

void GameModeCardButton::Describe(TypeOf<GameModeCardButton>& type)
{
    using T = GameModeCardButton;
    type.Field("MouseOverScale", &T::MouseOverScale);
    type.Field("MouseOverColorSwappers", &T::MouseOverColorSwappers);
    type.Field("DescriptionRoot", &T::DescriptionRoot);
    type.Field("ThumbnailImage", &T::ThumbnailImage);
    type.Field("ButtonLabel", &T::ButtonLabel);
    type.Field("DescriptionLabel", &T::DescriptionLabel);
    type.Method("OnClicked", &T::OnClicked);
}

void GameModeCardButton::Initialize(const GameModeCardData& gameModeCardData)
{
    _gameModeData = gameModeCardData;
    const std::string& name = _gameModeData.NameOfMode;
    Self().Name = name;
    const bool isOnline = name == "OnlinePlay"; // the texts are already translated
    ButtonLabel->Text = isOnline ? "联机模式" : Translated(name);
    DescriptionLabel->Text = isOnline ? _gameModeData.Description
                                      : Replace(LocalizationManager::Instance()->GetTranslatedString(
                                                    _gameModeData.Description, *DescriptionLabel),
                                                "\\n", "\n");
    if (_gameModeData.ThumbnailSprite)
        ThumbnailImage->Sprite = _gameModeData.ThumbnailSprite;
    PlayIdleAnimation();
}

void GameModeCardButton::PlayIdleAnimation()
{
    if (Animator* animator = Find<Animator>(); animator && Self().IsActive())
        animator->Play("Idle");
    _wasClicked = false;
}

void GameModeCardButton::highlight(bool isOn)
{
    for (const Ref<UIColorSwapper>& swapper : MouseOverColorSwappers)
        swapper->SetColorIndex(isOn ? 1 : 0);
    Tween::Scale(Self(), Vector3::One() * (isOn ? MouseOverScale : 1),
                 {.Ease = Ease::OutCubic, .Time = 0.15f, .IgnoresTimeScale = true});
    DescriptionRoot->SetActive(isOn);
    if (Animator* animator = Find<Animator>())
        animator->SetBool("IsMouseOverButton", isOn);
}

void GameModeCardButton::OnClicked()
{
    _wasClicked = true;
    highlight(false);
    if (_gameModeData.ClickedCallback.empty())
        return;
    MultiplayerMatchmakingManager::Instance()->CancelQuickJoinMatch();
    if (MobileCtrLib* controls = MobileCtrLib::Instance())
        controls->NowMode = _gameModeData.NameOfMode;
    CallAll(_gameModeData.ClickedCallback);
    App::Current().Get<Interface>().IgnoreDoublePressOnPage(); // the next page may begin a game at the first press
}

} // namespace tarnwick
