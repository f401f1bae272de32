#include "ui/online/MultiplayerInviteCodeUI.h"

#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizedStrings.h"
#include "engine/base/Text.h"
#include "engine/input/Window.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "flow/GameModeManager.h"
#include "modes/MatchLeader.h"
#include "modes/WaitingWords.h"
#include "ui/menus/EscMenu.h"
#include "ui/online/custom/BattleRoyaleCustomGameSettingsPanel.h"
#include "ui/online/custom/CustomGameSettingsPanels.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
std::string captionOfCopy()
{
    return GameVersionManager::IsConsoleBuild() ? LocalizedStrings::INVITE() : LocalizedStrings::COPY();
}
} // namespace

void MultiplayerInviteCodeUI::Describe(TypeOf<MultiplayerInviteCodeUI>& type)
{
    using T = MultiplayerInviteCodeUI;
    type.Field("ShowInviteCodeButton", &T::ShowInviteCodeButton);
    type.Field("DuelCopyCodeButton", &T::DuelCopyCodeButton);
    type.Field("CopyButtonText", &T::CopyButtonText);
    type.Field("BattleRoyalCopyCodeButton", &T::BattleRoyalCopyCodeButton);
    type.Field("BattleRoyalCopyButtonText", &T::BattleRoyalCopyButtonText);
    type.Field("InviteCodeText", &T::InviteCodeText);
    type.Field("InviteCodeTextBR", &T::InviteCodeTextBR);
    type.Field("TimeToSayCopiedFor", &T::TimeToSayCopiedFor);
    type.Field("SettingsPanel", &T::SettingsPanel);
    type.Field("BattleRoyaleSettingsPanel", &T::BattleRoyaleSettingsPanel);
    type.Field("CoopSettingsPanel", &T::CoopSettingsPanel);
    type.Field("CoopChallengeSettingsPanel", &T::CoopChallengeSettingsPanel);
    type.Field("BattleRoyalePanel", &T::BattleRoyalePanel);
    type.Field("DuelPanel", &T::DuelPanel);
    type.Field("BattleRoyaleCopyCodeButton", &T::BattleRoyaleCopyCodeButton);
    type.Field("InteractionCanvasGroup", &T::InteractionCanvasGroup);
    type.Method("OnShowInviteCodeClicked", &T::OnShowInviteCodeClicked);
    type.Method("CopyInviteCodeClicked", &T::CopyInviteCodeClicked);
}

void MultiplayerInviteCodeUI::ShowWithCode(const std::string& inviteCode, bool showSettings)
{
    InviteCodeText->Text = InviteCodeTextBR->Text = inviteCode;
    setCopyCaptions(captionOfCopy());
    Self().SetActive(true);
    InteractionCanvasGroup->Interactable = true;
    BattleRoyalePanel->SetActive(GameModeManager::IsBattleRoyale());
    DuelPanel->SetActive(GameModeManager::IsMultiplayer() && !GameModeManager::IsBattleRoyale());
    showSettingsOfMode(showSettings);
    ResetSelectedButton();
    listenOnce();
}

void MultiplayerInviteCodeUI::showSettingsOfMode(bool showSettings)
{
    SettingsPanel->Hide();
    BattleRoyaleSettingsPanel->Hide();
    CoopSettingsPanel->Hide();
    CoopChallengeSettingsPanel->Hide();
    if (!showSettings)
        return;
    if (GameModeManager::IsBattleRoyale())
        BattleRoyaleSettingsPanel->Show();
    else if (GameModeManager::IsMultiplayerDuel())
    {
        SettingsPanel->Self().SetActive(true);
        SettingsPanel->Initialize();
    }
    else if (GameModeManager::IsCoopChallenge())
        CoopChallengeSettingsPanel->Show();
    else if (GameModeManager::IsEndlessCoop())
        CoopSettingsPanel->Show();
}

void MultiplayerInviteCodeUI::listenOnce()
{
    if (std::exchange(_hasAddedEventListeners, true))
        return;
    ShowInviteCodeButton->Self().SetActive(true);
    InviteCodeText->Self().SetActive(false);
    GlobalEventManager& events = *GlobalEventManager::Instance();
    for (const Event<> name :
         {GlobalEvents::Multiplayer1v1GameProgressUpdated, GlobalEvents::BattleRoyaleMatchProgressChanged,
          GlobalEvents::CoopInviteConfigurationReceived})
        events.AddEventListener(name, this, &MultiplayerInviteCodeUI::refreshVisibility);
    for (const Event<> name : {GlobalEvents::CursorEnabled, GlobalEvents::CursorDisabled})
        events.AddEventListener(name, this, &MultiplayerInviteCodeUI::refreshCopyButton);
    events.AddEventListener(GlobalEvents::UILanguageChanged,
                            Callback<>(*this, [this] { setCopyCaptions(captionOfCopy()); }));
}

void MultiplayerInviteCodeUI::refreshVisibility()
{
    const MatchLeader* match = MatchLeader::Instance();
    if (!match || !match->IsWaitingForHost())
        Hide();
}

void MultiplayerInviteCodeUI::refreshCopyButton()
{
    BattleRoyaleCopyCodeButton->SetActive(InputManager::Instance()->IsCursorEnabled());
}

bool MultiplayerInviteCodeUI::ShouldEnableMouseCursor() const
{
    const auto isShown = [](const auto& panel) { return panel && panel->Self().IsActive(); };
    return GameModeManager::IsMultiplayer() && (isShown(SettingsPanel) || isShown(BattleRoyaleSettingsPanel) ||
                                                isShown(CoopSettingsPanel) || isShown(CoopChallengeSettingsPanel));
}

void MultiplayerInviteCodeUI::ResetSelectedButton()
{
    FocusOn(DuelCopyCodeButton->Self().IsActive() ? *DuelCopyCodeButton : *BattleRoyalCopyCodeButton);
}

// --- While the pause menu covers it ---

void MultiplayerInviteCodeUI::OnOpened()
{
    EscMenu::OnEscMenuOpen().Add(this, &MultiplayerInviteCodeUI::onEscMenuOpen);
}

void MultiplayerInviteCodeUI::OnClosed()
{
    EscMenu::OnEscMenuOpen().Remove(Callback<bool>(this, &MultiplayerInviteCodeUI::onEscMenuOpen));
}

void MultiplayerInviteCodeUI::onEscMenuOpen(bool isOpen) { InteractionCanvasGroup->Interactable = !isOpen; }

// --- The code ---

void MultiplayerInviteCodeUI::OnShowInviteCodeClicked()
{
    ShowInviteCodeButton->Self().SetActive(false);
    InviteCodeText->Self().SetActive(true);
    ResetSelectedButton();
}

void MultiplayerInviteCodeUI::CopyInviteCodeClicked()
{
    if (Window* window = App::Current().Find<Window>())
        window->SetClipboard(InviteCodeText->Text);
    _feedback.Stop();
    _feedback = Start(sayCopied());
}

void MultiplayerInviteCodeUI::setCopyCaptions(const std::string& text)
{
    CopyButtonText->Text = BattleRoyalCopyButtonText->Text = text;
}

Routine MultiplayerInviteCodeUI::sayCopied()
{
    setCopyCaptions(LocalizedStrings::COPIED());
    co_await Seconds(TimeToSayCopiedFor);
    setCopyCaptions(captionOfCopy());
}

void InvitedFriendsLabel::OnFrame()
{
    const std::string names = WaitingWords::NamesOfOthers();
    Label& label = *Find<Label>();
    label.Text = names.empty() ? Translated("friendsNobody") : Format(Translated("friendsHere"), names);
    if (label.TextArea().Height > Find<Rectangle>()->Height())
        label.Text = WaitingWords::PlayerCount(); // the names of so many friends do not fit
}

} // namespace tarnwick
