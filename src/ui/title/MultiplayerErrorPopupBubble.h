#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class LocalizedTextField;
class UIColorSwapper;

struct ErrorPopupOptions
{
    bool AutoHide = false, ShowRulesButton = false, IsWarning = false;
};

/// A speech bubble beside the button for online games. It explains why the button is disabled, or shows a warning.
class MultiplayerErrorPopupBubble : public GamePanel
{
public:
    Ref<LocalizedTextField> TitleLabel, DetailsLabel;
    Ref<Object> RulesButton;
    /// Tries to log in again. Every new text hides it; callers that want to offer a retry show it afterwards.
    Ref<Object> RetryButton;
    /// Colour 0 is for errors, 1 for warnings.
    std::vector<Ref<UIColorSwapper>> ColorSwappers;
    float ErrorShowDuration = 3;

    static void Describe(TypeOf<MultiplayerErrorPopupBubble>& type);

    /// Both texts are shown as given.
    void AnimateShowError(const std::string& errorLabel, const std::string& errorDetails,
                          const ErrorPopupOptions& options);
    /// Hides the message if it would disappear on its own anyway.
    void TryHideError();

private:
    Routine hideLater();

    Running _currentAnimation;
};

} // namespace tarnwick
