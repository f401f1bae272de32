#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// Buttons for developers. F1 opens it in a program that was started with --debug.
class DebugMenu : public GamePanel
{
public:
    static void Describe(TypeOf<DebugMenu>& type);

    void Show();

    void OnKillAllEnemiesClicked();
    void OnKillPlayerClicked();
    void OnDisableAllEnemiesClicked();
    void OnIncreaseSkillPointsClicked();
    void OnResetDataClicked();
    void OnThrowErrorClicked();

    // Sent to the server, which decides whether to obey.
    void OnStartBRMatchClicked();
    void OnTurnOnServerDebugLoggingClicked();
    void OnTurnOnSwordCutVisualizationClicked();
    void OnTurnOffSwordCutVisualizationClicked();
    void OnMakeOneEnemyBeOnPlayerTeamClicked();
    void OnAdminSpectateClicked();
    void OnCrashServerClicked();
};

} // namespace tarnwick
