#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Dropdown;
class Label;
class Slider;
class Toggle;
struct CoopCustomGameSettings;

/// Lets the host of a private game choose its rules, next to the code for friends. The game can be started once the
/// server is ready.
class CustomGameSettingsPanel : public GamePanel
{
public:
    Ref<Object> StartGameButton, ConnectingGraphic;

    static void Describe(TypeOf<CustomGameSettingsPanel>& type);
    virtual void OnStartGameClicked() = 0;

    void OnFrame() override;

protected:
    void open();
    /// Called once the rules have been sent.
    void close();

    /// True while the controls are being filled. Their change events are ignored then.
    bool _isInitializing = false;
};

/// Settings for a duel. Each change is saved at once.
class Multiplayer1v1CustomGameSettingsPanel : public CustomGameSettingsPanel
{
public:
    Ref<Slider> StartingSkillPointsSlider, SkillPointsPerDeathSlider, ClonesSlider;
    Ref<Label> StartingSkillPointsLabel, SkillPointsPerDeathLabel, ClonesLabel;

    static void Describe(TypeOf<Multiplayer1v1CustomGameSettingsPanel>& type);
    void Initialize();
    void OnStartingSkillPointsChanged();
    void OnSkillPointsPerDeathChanged();
    void OnClonesChanged();
    void OnStartGameClicked() override;
};

/// Base of the panels for the two kinds of co-op.
class CoopSettingsPanelBase : public CustomGameSettingsPanel
{
public:
    Ref<Toggle> FriendlyFireToggle;

    static void Describe(TypeOf<CoopSettingsPanelBase>& type);

protected:
    void send(const CoopCustomGameSettings& settings);
};

/// Settings for an endless co-op run.
class MultiplayerCoopCustomGameSettingsPanel : public CoopSettingsPanelBase
{
public:
    Ref<Dropdown> StartingTierDropdown;
    Ref<Slider> StartingSkillPointsSlider;
    Ref<Label> StartingSkillPointsLabel;

    static void Describe(TypeOf<MultiplayerCoopCustomGameSettingsPanel>& type);
    void Show();
    void OnStartingSkillPointsChanged();
    void OnStartGameClicked() override;
};

/// Settings for a co-op challenge. Most of its rules are fixed by the challenge.
class CoopChallengesCustomGameSettingsPanel : public CoopSettingsPanelBase
{
public:
    static void Describe(TypeOf<CoopChallengesCustomGameSettingsPanel>& type);
    void Show();
    void OnStartGameClicked() override;
};

} // namespace tarnwick
