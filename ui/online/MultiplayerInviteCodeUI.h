#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class BattleRoyaleCustomGameSettingsPanel;
class Button;
class CanvasGroup;
class CoopChallengesCustomGameSettingsPanel;
class Label;
class Multiplayer1v1CustomGameSettingsPanel;
class MultiplayerCoopCustomGameSettingsPanel;

/// What the host of a private game sees until it begins: the code with which friends join, and the rules to choose.
class MultiplayerInviteCodeUI : public GamePanel
{
public:
    /// One layout is that of last bot standing, the other that of duels and co-op.
    Ref<Object> BattleRoyalePanel, DuelPanel;
    /// Uncovers the code, which others might see on a stream.
    Ref<Button> ShowInviteCodeButton;
    Ref<Label> InviteCodeText, InviteCodeTextBR;
    Ref<Button> DuelCopyCodeButton, BattleRoyalCopyCodeButton;
    Ref<Label> CopyButtonText, BattleRoyalCopyButtonText;
    Ref<Object> BattleRoyaleCopyCodeButton;
    float TimeToSayCopiedFor = 2;
    Ref<Multiplayer1v1CustomGameSettingsPanel> SettingsPanel;
    Ref<BattleRoyaleCustomGameSettingsPanel> BattleRoyaleSettingsPanel;
    Ref<MultiplayerCoopCustomGameSettingsPanel> CoopSettingsPanel;
    Ref<CoopChallengesCustomGameSettingsPanel> CoopChallengeSettingsPanel;
    Ref<CanvasGroup> InteractionCanvasGroup;

    static void Describe(TypeOf<MultiplayerInviteCodeUI>& type);

    void ShowWithCode(const std::string& inviteCode, bool showSettings);
    /// While there are rules to choose.
    bool ShouldEnableMouseCursor() const;
    bool NeedsPointer() const override { return ShouldEnableMouseCursor(); }
    void ResetSelectedButton();
    void OnShowInviteCodeClicked();
    void CopyInviteCodeClicked();

    void OnOpened() override;
    void OnClosed() override;

private:
    void showSettingsOfMode(bool showSettings);
    void listenOnce();
    void refreshVisibility();
    void refreshCopyButton();
    void onEscMenuOpen(bool isOpen);
    void setCopyCaptions(const std::string& text);
    Routine sayCopied();

    Running _feedback;
    bool _hasAddedEventListeners = false;
};

/// Beside it: tells the host who has followed his invitation.
class InvitedFriendsLabel : public Component
{
public:
    static void Describe(TypeOf<InvitedFriendsLabel>& /*type*/) {}

    void OnFrame() override;
};

} // namespace tarnwick
