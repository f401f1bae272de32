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

/// Where the host of a private game chooses its rules, beside the code for his friends. He can start once the server is
/// ready for them.
class CustomGameSettingsPanel : public GamePanel
{
public:
    Ref<Object> StartGameButton, ConnectingGraphic;

    static void Describe(TypeOf<CustomGameSettingsPanel>& type);
    virtual void OnStartGameClicked() = 0;

    void OnFrame() override;

protected:
    void open();
    /// The rules are on their way.
    void close();

    /// What controls tell while they are being set is nobody's choice.
    bool _isInitializing = false;
};

/// Of a duel. Each change is kept at once.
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

/// What the two of co-op runs share.
class CoopSettingsPanelBase : public CustomGameSettingsPanel
{
public:
    Ref<Toggle> FriendlyFireToggle;

    static void Describe(TypeOf<CoopSettingsPanelBase>& type);

protected:
    void send(const CoopCustomGameSettings& settings);
};

/// Of an endless co-op run.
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

/// Of a co-op challenge, which has most rules of its own.
class CoopChallengesCustomGameSettingsPanel : public CoopSettingsPanelBase
{
public:
    static void Describe(TypeOf<CoopChallengesCustomGameSettingsPanel>& type);
    void Show();
    void OnStartGameClicked() override;
};

} // namespace tarnwick
