#include "level/sections/LevelSection.h"
#include "ai/AIManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/StringUtils.h"
#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/LevelSectionManager.h"

namespace tarnwick
{

namespace
{
bool isAmong(const std::string& id, const std::string& ids)
{
    return std::ranges::count(StringUtils::GetNonEmptySplitOfCommaSeparatedString(ids), id) > 0;
}

std::string unusedSectionName()
{
    std::set<std::string> taken;
    for (const LevelSection* section : LevelSectionManager::Instance()->GetSections())
        taken.insert(section->SectionName);
    for (int number = 1; number <= 999999; ++number)
        if (std::string name = "Section" + std::to_string(number); !taken.contains(name))
            return name;
    return "StopAddingSections";
}
} // namespace

void LevelSection::Describe(TypeOf<LevelSection>& type)
{
    type.Field("SectionName", &LevelSection::SectionName).IncludeInLevelEditor();
    type.Field("SectionGuid", &LevelSection::SectionGuid).IncludeInLevelEditor({.IsHiddenField = true});
    type.Field("EnableOnTriggers", &LevelSection::EnableOnTriggers).IncludeInLevelEditor();
    type.Field("DisableOnTriggers", &LevelSection::DisableOnTriggers).IncludeInLevelEditor();
    type.Field("EnabledOnLevelStart", &LevelSection::EnabledOnLevelStart).IncludeInLevelEditor();
    type.Field("Difficulties", &LevelSection::Difficulties).IncludeInLevelEditor({.IsHiddenField = true});
    type.Field("HasEnableAnimation", &LevelSection::HasEnableAnimation).IncludeInLevelEditor();
    type.Field("HasDisableAnimation", &LevelSection::HasDisableAnimation).IncludeInLevelEditor();
    type.Method("EnableFromAnimation", &LevelSection::EnableFromAnimation).CallFromAnimation();
    type.Method("DisableFromAnimation", &LevelSection::DisableFromAnimation).CallFromAnimation();
}

void LevelSection::OnStarted()
{
    if (GameModeManager::IsInLevelEditor())
    {
        EnsureSectionHasNameAndID();
        Find<ObjectPlacedInLevel>()->AddValueChangedListener({this, &LevelSection::onValueChanged});
        onValueChanged("SectionName");
        return;
    }
    std::set<std::string> zones;
    for (const std::string& ids : {EnableOnTriggers, DisableOnTriggers})
        for (std::string& id : StringUtils::GetNonEmptySplitOfCommaSeparatedString(ids))
            zones.insert(std::move(id));
    AIManager::Instance()->AddReceiverToTriggerZones(*this, {zones.begin(), zones.end()});
}

void LevelSection::onValueChanged(const std::string& fieldName)
{
    if (fieldName == "SectionName")
        Find<ObjectPlacedInLevel>()->SetDisplayName(SectionName);
}

void LevelSection::EnsureSectionHasNameAndID()
{
    ObjectPlacedInLevel& placed = *Find<ObjectPlacedInLevel>();
    const bool isNew = SectionGuid.empty() || !placed.WasLoadedFromSaveFile();
    const bool needsName = SectionName.empty() || !placed.WasLoadedFromSaveFile();
    if (SectionGuid.empty()) // a copy already has one of its own
        placed.SetCustomInspectorStringValue("LevelSection", "SectionGuid", NewGuid());
    if (needsName)
    {
        placed.SetCustomInspectorStringValue("LevelSection", "SectionName", unusedSectionName());
        placed.SetDisplayName(SectionName);
    }
    if (isNew)
        LevelSectionManager::Instance()->ShowNewSection(SectionGuid);
    if (isNew || needsName)
        DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
}

bool LevelSection::IsForThisDifficulty() const
{
    return Difficulties.empty() ||
           isAmong(std::to_string(LevelManager::Instance()->GetWorkshopDifficultyIndex()), Difficulties);
}

void LevelSection::EnableFromAnimation()
{
    if (IsForThisDifficulty())
        LevelSectionManager::Instance()->SetShowing(*this, true);
}

void LevelSection::DisableFromAnimation() { LevelSectionManager::Instance()->SetShowing(*this, false); }

void LevelSection::tell(const Route& route) const
{
    // A client can be faster than the server. It has the right state already, and the server does not.
    if (!LevelManager::Instance()->IsSpawningCurrentLevel())
        SwitchedByServer::tell(route);
}

bool LevelSection::isOn() const { return LevelSectionManager::Instance()->IsShown(*this); }

void LevelSection::takeState(bool isOn) { LevelSectionManager::Instance()->SetShowing(*this, isOn); }

void LevelSection::ActivateFromTrigger(const std::string& zoneID)
{
    if (isAmong(zoneID, DisableOnTriggers))
        LevelSectionManager::Instance()->SetShowing(*this, false);
    else if (isAmong(zoneID, EnableOnTriggers))
        EnableFromAnimation();
}

std::vector<ToggleListOption> LevelSection::GetOptions(const std::string&)
{
    return AIManager::Instance()->GetEnableAIZoneIDOptions();
}

bool LevelSection::IsOptionSelected(const std::string& option, const std::string& fieldName)
{
    return isAmong(option, fieldName == "EnableOnTriggers" ? EnableOnTriggers : DisableOnTriggers);
}

bool LevelSection::HasOptions(const std::string& fieldName)
{
    return fieldName == "EnableOnTriggers" || fieldName == "DisableOnTriggers";
}

void LevelSection::OnAboutToBeDeleted()
{
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::SectionAboutToBeDeleted, SectionGuid);
}

void LevelSection::OnDifficultyDeleted(int index)
{
    if (Difficulties.empty())
        return;
    std::vector<std::string> others;
    for (const std::string& difficulty : Split(Difficulties, ','))
        if (const int other = ToInt(difficulty).value_or(-1); other != index)
            others.push_back(std::to_string(other > index ? other - 1 : other));
    // An empty text would mean all difficulties.
    Find<ObjectPlacedInLevel>()->SetCustomInspectorStringValue("LevelSection", "Difficulties",
                                                               others.empty() ? "-1" : Join(others, ","));
}

void SectionDisableSelector::Describe(TypeOf<SectionDisableSelector>& type)
{
    type.Field("DisableOnStartIfOtherEnabled", &SectionDisableSelector::DisableOnStartIfOtherEnabled)
        .IncludeInLevelEditor();
}

std::vector<std::string> SectionDisableSelector::GetGUIDsToDisableSectionFor() const
{
    return StringUtils::GetNonEmptySplitOfCommaSeparatedString(DisableOnStartIfOtherEnabled);
}

std::vector<ToggleListOption> SectionDisableSelector::GetOptions(const std::string&)
{
    return LevelSectionManager::Instance()->GetSectionOptions();
}

bool SectionDisableSelector::IsOptionSelected(const std::string& option, const std::string&)
{
    return isAmong(option, DisableOnStartIfOtherEnabled);
}

} // namespace tarnwick
