#pragma once

#include "net/schema/OnlineModes.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;
class TextInput;
struct GameInfo;

/// Where a player finds strangers for one online mode, makes a private game, or joins a friend's by its code. The title
/// screen has one for each mode; without any of the three flags it is the duel's.
class DuelInviteMenu : public GamePanel
{
public:
    Ref<TextInput> DuelInviteCodeField;
    /// Two views: what there is to do, and the entry of a code.
    Ref<Object> JoinOrInviteMenu, JoinCodeMenu;
    /// May be none.
    Ref<Object> JoinRandomButton, PrivateGameButton;
    Ref<Object> CreateMatchButton, JoinMatchButton, CancelCodeEntryButton;
    /// One of them at a time.
    Ref<Object> ShowCodeButton, HideCodeButton;
    /// What "PrivateGameButton" reveals.
    Ref<Object> PrivateGameRoot;
    /// Tells how looking the code up went, too.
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

private:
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
