#pragma once
#include "engine/describe/TypeOf.h"
#include "level/objects/InspectorInterfaces.h"
#include "level/objects/ToldToLatecomers.h"
#include "level/triggers/ITriggerActivationReceiver.h"

namespace tarnwick
{

/// A named group of a level's objects that are shown and hidden together. The section is a placed object itself; other
/// objects join it through their SectionMember.
class LevelSection : public SwitchedByServer,
                     public IStringToggleList,
                     public ITriggerActivationReceiver,
                     public ILevelEditorDeleteListener
{
public:
    static constexpr int StartStage = 20;

    std::string SectionName, SectionGuid;
    /// The ids of zones, separated by commas. A zone in both lists hides the section.
    std::string EnableOnTriggers, DisableOnTriggers;
    bool EnabledOnLevelStart = false;
    /// The indices of the difficulties that include the section, separated by commas; empty means all.
    std::string Difficulties;
    /// If true, its members grow when the section is shown, and shrink when it is hidden.
    bool HasEnableAnimation = false, HasDisableAnimation = false;

    static void Describe(TypeOf<LevelSection>& type);
    void OnStarted() override;

    /// A section that was not loaded from a level gets a new name and a new id.
    void EnsureSectionHasNameAndID();
    /// True if the section is part of the current difficulty.
    bool IsForThisDifficulty() const;
    void EnableFromAnimation();
    void DisableFromAnimation();
    bool HasEnabledForLevelStart() const { return _hasEnabledForLevelSpawn; }
    void MarkEnabledForLevelStart() { _hasEnabledForLevelSpawn = true; }

    std::vector<ToggleListOption> GetOptions(const std::string& fieldName) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;
    bool HasOptions(const std::string& fieldName) override;
    void ActivateFromTrigger(const std::string& zoneID) override;
    /// Ensures that the section's objects are there before anything else happens in response to the same zone.
    int GetTriggerPriority() const override { return 1000; }
    void OnAboutToBeDeleted() override;
    /// The difficulties after it have moved up.
    void OnDifficultyDeleted(int index);

protected:
    void tell(const Route& route) const override;
    bool isOn() const override;
    void takeState(bool isOn) override;

private:
    void onValueChanged(const std::string& fieldName);

    bool _hasEnabledForLevelSpawn = false;
};

/// Sits next to a LevelSection. Keeps that section hidden at the start of the level if any of these other sections is
/// shown.
class SectionDisableSelector : public Component, public IStringToggleList
{
public:
    std::string DisableOnStartIfOtherEnabled;

    static void Describe(TypeOf<SectionDisableSelector>& type);
    std::vector<std::string> GetGUIDsToDisableSectionFor() const;

    std::vector<ToggleListOption> GetOptions(const std::string& fieldName) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;
    bool HasOptions(const std::string&) override { return true; }
};

} // namespace tarnwick
