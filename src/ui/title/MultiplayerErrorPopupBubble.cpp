#include "ui/title/MultiplayerErrorPopupBubble.h"

#include "core/localization/ChangeLocalizeIfGameVersion.h"
#include "core/localization/LocalizedTextField.h"
#include "ui/widgets/UIColorSwapper.h"

namespace tarnwick
{

void MultiplayerErrorPopupBubble::Describe(TypeOf<MultiplayerErrorPopupBubble>& type)
{
    using T = MultiplayerErrorPopupBubble;
    type.Field("TitleLabel", &T::TitleLabel);
    type.Field("DetailsLabel", &T::DetailsLabel);
    type.Field("RulesButton", &T::RulesButton);
    type.Field("RetryButton", &T::RetryButton);
    type.Field("ColorSwappers", &T::ColorSwappers);
    type.Field("ErrorShowDuration", &T::ErrorShowDuration).AtLeast(0);
}

void MultiplayerErrorPopupBubble::AnimateShowError(const std::string& errorLabel, const std::string& errorDetails,
                                                   const ErrorPopupOptions& options)
{
    Self().SetActive(true);
    for (const Ref<UIColorSwapper>& swapper : ColorSwappers)
        swapper->SetColorIndex(options.IsWarning ? 1 : 0);
    RulesButton->SetActive(options.ShowRulesButton);
    RetryButton->SetActive(false);
    _currentAnimation.Stop();
    if (ChangeLocalizeIfGameVersion* changer = TitleLabel->Find<ChangeLocalizeIfGameVersion>())
        changer->SetEnabled(false);
    TitleLabel->ChangeTextAndTryLocalize(errorLabel);
    DetailsLabel->ChangeTextAndTryLocalize(errorDetails);
    if (options.AutoHide)
        _currentAnimation = Start(hideLater());
}

Routine MultiplayerErrorPopupBubble::hideLater()
{
    co_await Seconds(ErrorShowDuration);
    Hide();
}

void MultiplayerErrorPopupBubble::TryHideError()
{
    if (!_currentAnimation.IsRunning())
        return;
    _currentAnimation.Stop();
    Hide();
}

} // namespace tarnwick
