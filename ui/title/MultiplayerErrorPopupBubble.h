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

/// A speech bubble beside the way into online games: why it is closed, or what the player is warned of.
class MultiplayerErrorPopupBubble : public GamePanel
{
public:
    Ref<LocalizedTextField> TitleLabel, DetailsLabel;
    Ref<Object> RulesButton;
    /// Tries once more to log in. It is hidden with each new text: who offers it shows it then.
    Ref<Object> RetryButton;
    /// Colour 0 is for errors, 1 for warnings.
    std::vector<Ref<UIColorSwapper>> ColorSwappers;
    float ErrorShowDuration = 3;

    static void Describe(TypeOf<MultiplayerErrorPopupBubble>& type);

    /// Both texts are shown as they are.
    void AnimateShowError(const std::string& errorLabel, const std::string& errorDetails,
                          const ErrorPopupOptions& options);
    /// Only if it would go by itself.
    void TryHideError();

private:
    Routine hideLater();

    Running _currentAnimation;
};

} // namespace tarnwick
