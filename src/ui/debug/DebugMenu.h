#pragma once

#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A menu of buttons for developers. F1 opens it if the program was started with --debug.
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

    // Sends the command to the server, which decides whether to obey.
    void OnStartBRMatchClicked();
    void OnTurnOnServerDebugLoggingClicked();
    void OnTurnOnSwordCutVisualizationClicked();
    void OnTurnOffSwordCutVisualizationClicked();
    void OnMakeOneEnemyBeOnPlayerTeamClicked();
    void OnAdminSpectateClicked();
    void OnCrashServerClicked();
};

} // namespace tarnwick
