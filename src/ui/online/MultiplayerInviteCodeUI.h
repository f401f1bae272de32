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

/// Shown to the host of a private game until it begins: the code for friends to join, and the rules to choose.
class MultiplayerInviteCodeUI : public GamePanel
{
public:
    /// Two layouts: one for last bot standing, the other for duels and co-op.
    Ref<Object> BattleRoyalePanel, DuelPanel;
    /// Reveals the code, which is hidden because viewers of a stream could read it.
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
    /// True while there are rules to choose.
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

/// Shown beside the invitation code. Tells the host which friends have joined.
class InvitedFriendsLabel : public Component
{
public:
    static void Describe(TypeOf<InvitedFriendsLabel>& /*type*/) {}

    void OnFrame() override;
};

} // namespace tarnwick
