#include "ui/online/DuelInviteMenu.h"

#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizedStrings.h"
#include "core/localization/LocalizedTextField.h"
#include "engine/base/Text.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "flow/GameModeManager.h"
#include "online/Backend.h"
#include "online/KnownCodes.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "ui/GameUIRoot.h"
#include "ui/editor/ChallengeSelectionUI.h"
#include "ui/title/TitleScreenUI.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
constexpr const char* goCaption = "Go!";

void findMatchFor(GameRequestType request)
{
    MultiplayerMatchmakingManager::Instance()->FindAndJoinMatch({.GameType = request});
}
} // namespace

void DuelInviteMenu::Describe(TypeOf<DuelInviteMenu>& type)
{
    using T = DuelInviteMenu;
    type.Field("DuelInviteCodeField", &T::DuelInviteCodeField);
    type.Field("JoinRandomButton", &T::JoinRandomButton);
    type.Field("CreateMatchButton", &T::CreateMatchButton);
    type.Field("CancelCodeEntryButton", &T::CancelCodeEntryButton);
    type.Field("JoinMatchButton", &T::JoinMatchButton);
    type.Field("JoinOrInviteMenu", &T::JoinOrInviteMenu);
    type.Field("JoinCodeMenu", &T::JoinCodeMenu);
    type.Field("GoButtonText", &T::GoButtonText);
    type.Field("ShowCodeButton", &T::ShowCodeButton);
    type.Field("HideCodeButton", &T::HideCodeButton);
    type.Field("PrivateGameButton", &T::PrivateGameButton);
    type.Field("PrivateGameRoot", &T::PrivateGameRoot);
    type.Field("IsLastBotStanding", &T::IsLastBotStanding);
    type.Field("IsCoop", &T::IsCoop);
    type.Field("IsPrivateOnly", &T::IsPrivateOnly);
    type.Field("IsChallengeCoop", &T::IsChallengeCoop);
    type.Method("OnExitButtonClicked", &T::OnExitButtonClicked);
    type.Method("OnPrivateGameClicked", &T::OnPrivateGameClicked);
    type.Method("OnPlayRandom1v1Clicked", &T::OnPlayRandom1v1Clicked);
    type.Method("OnCreateInvite1v1Clicked", &T::OnCreateInvite1v1Clicked);
    type.Method("OnJoin1v1Clicked", &T::OnJoin1v1Clicked);
    type.Method("OnCancelInvite1v1Clicked", &T::OnCancelInvite1v1Clicked);
    type.Method("OnPlayInvite1v1Clicked", &T::OnPlayInvite1v1Clicked);
    type.Method("OnGoInvite1v1Clicked", &T::OnGoInvite1v1Clicked);
    type.Method("ShowInviteText", &T::ShowInviteText);
    type.Method("HideInviteText", &T::HideInviteText);
}

void DuelInviteMenu::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::InterfaceInputModeChanged, this,
                                                     &DuelInviteMenu::refreshHint);
    refreshHint();
}

/// A controller cannot type.
void DuelInviteMenu::refreshHint()
{
    DuelInviteCodeField->Hint->Find<LocalizedTextField>()->ChangeIDAndTryLocalize(
        InputManager::Instance()->IsControllerActive() ? "inviteCodeNeedsKeyboard" : "inviteCode");
}

void DuelInviteMenu::Show()
{
    Self().SetActive(true);
    ShowInviteText();
    PrivateGameRoot->SetActive(IsPrivateOnly || !PrivateGameButton);
    if (PrivateGameButton)
        PrivateGameButton->SetActive(!IsPrivateOnly);
    GoButtonText->Text = goCaption;
    showCodeEntry(false, JoinRandomButton ? JoinRandomButton : CreateMatchButton);
}

void DuelInviteMenu::showCodeEntry(bool shown, const Ref<Object>& focus)
{
    JoinOrInviteMenu->SetActive(!shown);
    JoinCodeMenu->SetActive(shown);
    FocusOn(focus);
    App::Current().Get<Interface>().IgnoreDoublePressOnPage(); // "Cancel" is where "Join" was
}

void DuelInviteMenu::HandleEscPauseOrCancel(bool uiCancelDown)
{
    if (uiCancelDown && JoinCodeMenu->IsActiveSelf())
        OnCancelInvite1v1Clicked();
    else
        OnExitButtonClicked();
}

void DuelInviteMenu::OnExitButtonClicked()
{
    Hide();
    GameUIRoot::Instance()->TitleScreenUI->SetMultiplayerPlayerModeSelectButtonsVisibile(true);
}

void DuelInviteMenu::OnPrivateGameClicked()
{
    PrivateGameButton->SetActive(false);
    PrivateGameRoot->SetActive(true);
    FocusOn(CreateMatchButton);
    Interface& toolkit = App::Current().Get<Interface>();
    toolkit.Select(CreateMatchButton); // so that keys continue from there, and not with strangers
    toolkit.IgnoreDoublePressOnPage();
}

void DuelInviteMenu::OnJoin1v1Clicked()
{
    if (DuelInviteCodeField->Text().empty())
        DuelInviteCodeField->SetText(KnownCodes::For(joinRequest()));
    showCodeEntry(true, CancelCodeEntryButton);
    if (!InputManager::Instance()->IsControllerActive())
        DuelInviteCodeField->Activate();
}

void DuelInviteMenu::OnCancelInvite1v1Clicked() { showCodeEntry(false, JoinMatchButton); }
void DuelInviteMenu::OnPlayInvite1v1Clicked() { showCodeEntry(false, CancelCodeEntryButton); }

// --- Starting or joining a game ---

void DuelInviteMenu::chooseChallenge(bool isPrivate)
{
    Hide();
    GameUIRoot::Instance()->TitleScreenUI->ChallengeSeclectionUI->Show(true, isPrivate);
    App::Current().Get<Interface>().IgnoreDoublePressOnPage();
}

void DuelInviteMenu::OnPlayRandom1v1Clicked()
{
    if (IsChallengeCoop)
        return chooseChallenge(false);
    findMatchFor(OnlineMode::Of(mode(), false)->FirstRequest);
}

void DuelInviteMenu::OnCreateInvite1v1Clicked()
{
    if (IsChallengeCoop)
        return chooseChallenge(true);
    findMatchFor(OnlineMode::Of(mode(), true)->LastRequest);
}

GameMode DuelInviteMenu::mode() const
{
    return IsChallengeCoop     ? GameMode::CoopChallenge
           : IsCoop            ? GameMode::EndlessCoop
           : IsLastBotStanding ? GameMode::BattleRoyale
                               : GameMode::MultiplayerDuel;
}

GameRequestType DuelInviteMenu::joinRequest() const { return OnlineMode::Of(mode(), true)->FirstRequest; }

void DuelInviteMenu::OnGoInvite1v1Clicked()
{
    std::string code = DuelInviteCodeField->Text();
    if (code.empty() || !Backend::IsLoggedIn())
        return;
    for (char& letter : code) // codes consist of plain letters and digits
        if (letter >= 'a' && letter <= 'z')
            letter = static_cast<char>(letter - 'a' + 'A');
    _feedback.Stop();
    GoButtonText->Text = Translated("Checking...");
    MultiplayerMatchmakingManager::Instance()->FindWithInviteCode(
        joinRequest(), code, Callback<const GameInfo&>(this, &DuelInviteMenu::onGameFound),
        Callback<const BackendAnswer&>(*this,
                                       [this](const BackendAnswer& error)
                                       {
                                           if (error.ErrorName == "SessionClosed")
                                               sayOnGoButton(Translated("alreadyBegun"));
                                           else
                                               ShowNotFoundOnInviteButton();
                                       }));
}

void DuelInviteMenu::onGameFound(const GameInfo& game)
{
    if (!GameModeManager::IsOnTitleScreen())
        return; // the player has started something else by now
    if (game.MaxPlayers && static_cast<int>(game.PlayerUserIds.size()) >= *game.MaxPlayers)
        return ShowFullOnInviteButton();
    GoButtonText->Text = Translated("Found!");
    MultiplayerMatchmakingManager::Instance()->FindAndJoinMatch({.GameType = joinRequest(), .LobbyID = game.LobbyID});
}

// --- The code ---

void DuelInviteMenu::ShowInviteText() { showCode(true); }
void DuelInviteMenu::HideInviteText() { showCode(false); }

void DuelInviteMenu::showCode(bool shown)
{
    DuelInviteCodeField->SetKind(shown ? TextKind::LettersAndDigits : TextKind::Password);
    const Ref<Object>& hidden = shown ? ShowCodeButton : HideCodeButton;
    const Ref<Object>& other = shown ? HideCodeButton : ShowCodeButton;
    const bool hadFocus = App::Current().Get<Interface>().Selected() == hidden.Get();
    hidden->SetActive(false);
    other->SetActive(true);
    if (hadFocus)
        FocusOn(other);
}

void DuelInviteMenu::ShowFullOnInviteButton() { sayOnGoButton(LocalizedStrings::FULL()); }
void DuelInviteMenu::ShowNotFoundOnInviteButton() { sayOnGoButton(LocalizedStrings::NOT_FOUND()); }

void DuelInviteMenu::sayOnGoButton(const std::string& text)
{
    _feedback.Stop();
    _feedback = Start(sayOnGoButtonForAWhile(text));
}

Routine DuelInviteMenu::sayOnGoButtonForAWhile(std::string text)
{
    constexpr double seconds = 3;
    GoButtonText->Text = text;
    co_await RealSeconds(seconds);
    GoButtonText->Text = goCaption;
}

} // namespace tarnwick
