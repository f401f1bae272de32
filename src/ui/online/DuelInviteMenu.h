#pragma once

#include "net/schema/OnlineModes.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class TextInput;
struct GameInfo;

/// Lets players find strangers for one online mode, create a private game, or join a friend's game by its code. The
/// title screen has one for each mode. If none of the flags is set, the mode is the duel.
class DuelInviteMenu : public GamePanel
{
public:
    Ref<TextInput> DuelInviteCodeField;
    /// The two views: the choice of what to do, and the code entry.
    Ref<Object> JoinOrInviteMenu, JoinCodeMenu;
    /// Optional.
    Ref<Object> JoinRandomButton, PrivateGameButton;
    Ref<Object> CreateMatchButton, JoinMatchButton, CancelCodeEntryButton;
    /// Only one of them is shown.
    Ref<Object> ShowCodeButton, HideCodeButton;
    /// Shown by "PrivateGameButton".
    Ref<Object> PrivateGameRoot;
    /// Also reports whether a game with the code was found.
    Ref<Label> GoButtonText;
    bool IsLastBotStanding = false, IsCoop = false, IsPrivateOnly = false, IsChallengeCoop = false;

    static void Describe(TypeOf<DuelInviteMenu>& type);

    void Show();
    void HandleEscPauseOrCancel(bool uiCancelDown);
    bool StepBack(const BackPress& press) override { return HandleEscPauseOrCancel(press.Cancel), true; }
    void OnExitButtonClicked();
    void OnPrivateGameClicked();
    void OnPlayRandom1v1Clicked();
    void OnCreateInvite1v1Clicked();
    void OnJoin1v1Clicked();
    void OnCancelInvite1v1Clicked();
    void OnPlayInvite1v1Clicked();
    void OnGoInvite1v1Clicked();
    void ShowInviteText();
    void HideInviteText();
    void ShowFullOnInviteButton();
    void ShowNotFoundOnInviteButton();

    void OnStarted() override;

private:
    void refreshHint();
    void showCodeEntry(bool shown, const Ref<Object>& focus);
    void showCode(bool shown);
    GameMode mode() const;
    GameRequestType joinRequest() const;
    void chooseChallenge(bool isPrivate);
    void onGameFound(const GameInfo& game);
    void sayOnGoButton(const std::string& text);
    Routine sayOnGoButtonForAWhile(std::string text);

    Running _feedback;
};

} // namespace tarnwick
