#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"
#include "level/triggers/ITriggerActivationReceiver.h"

namespace tarnwick
{

/// A named group of a level's objects that come and go together. It is a placed object itself; the others join it
/// through their SectionMember.
class LevelSection : public Component,
                     public IStringToggleList,
                     public ITriggerActivationReceiver,
                     public ILevelEditorDeleteListener
{
public:
    static constexpr int StartStage = 20;

    std::string SectionName, SectionGuid;
    /// Ids of zones, with commas between them. A zone that is in both hides it.
    std::string EnableOnTriggers, DisableOnTriggers;
    bool EnabledOnLevelStart = false;
    /// The numbers of those that have it, with commas between them; empty for all.
    std::string Difficulties;
    /// Its members grow and shrink.
    bool HasEnableAnimation = false, HasDisableAnimation = false;

    static void Describe(TypeOf<LevelSection>& type);
    void OnStarted() override;

    /// One that was not read from a level gets both anew.
    void EnsureSectionHasNameAndID();
    /// Whether the difficulty that is played has it.
    bool IsForThisDifficulty() const;
    void EnableFromAnimation();
    void DisableFromAnimation();
    bool HasEnabledForLevelStart() const { return _hasEnabledForLevelSpawn; }
    void MarkEnabledForLevelStart() { _hasEnabledForLevelSpawn = true; }

    std::vector<ToggleListOption> GetOptions(const std::string& fieldName) override;
    bool IsOptionSelected(const std::string& option, const std::string& fieldName) override;
    bool HasOptions(const std::string& fieldName) override;
    void ActivateFromTrigger(const std::string& zoneID) override;
    /// What a section holds is there before anything else of the same zone happens.
    int GetTriggerPriority() const override { return 1000; }
    void OnAboutToBeDeleted() override;

private:
    void onValueChanged(const std::string& fieldName);

    bool _hasEnabledForLevelSpawn = false;
};

/// Beside a LevelSection: it is not shown at the level's start when one of these others is.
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
