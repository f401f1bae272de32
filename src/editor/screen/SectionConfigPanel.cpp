#include "editor/screen/SectionConfigPanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorCameraManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Toggle.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/LevelSection.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"

namespace tarnwick
{

namespace
{
constexpr std::array changes{GlobalEvents::LevelEditorLevelChanged, GlobalEvents::LevelEditorLevelOpened,
                             GlobalEvents::SectionVisibilityChanged};

LevelSectionManager& sections() { return *LevelSectionManager::Instance(); }

template <class Call>
void forSelectedMembers(Call&& call)
{
    const LevelEditorObjectPlacementManager::Objects selected =
        LevelEditorObjectPlacementManager::Instance()->GetSelectedSceneObjects();
    for (const auto& placed : selected)
        if (SectionMember* member = placed->Find<SectionMember>())
            call(*member);
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
}
} // namespace

// --- A row ---

void SectionListItem::Describe(TypeOf<SectionListItem>& type)
{
    type.Field("SectionName", &SectionListItem::SectionName);
    type.Field("ShowSectionToggle", &SectionListItem::ShowSectionToggle);
    type.Field("MultiSelectButtons", &SectionListItem::MultiSelectButtons);
    type.Method("OnAssignSectionClicked", &SectionListItem::OnAssignSectionClicked);
    type.Method("OnUnassignSectionClicked", &SectionListItem::OnUnassignSectionClicked);
    type.Method("OnEditClicked", &SectionListItem::OnEditClicked);
    type.Method("OnDeleteClicked", &SectionListItem::OnDeleteClicked);
    type.Method("OnToggled", &SectionListItem::OnToggled);
    type.Method("OnPointerClick", &SectionListItem::OnPointerClick);
}

void SectionListItem::Populate(LevelSection& levelSection)
{
    _levelSection = levelSection;
    SectionName->Text = levelSection.SectionName;
    _isSettingToggle = true;
    ShowSectionToggle->SetOn(sections().IsShown(levelSection));
    _isSettingToggle = false;
    refreshSelectionButtons();
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorSelectionChanged, this,
                                                         &SectionListItem::refreshSelectionButtons);
}

void SectionListItem::refreshSelectionButtons()
{
    const bool canAssign = LevelEditorObjectPlacementManager::Instance()->HasSelectionThatCanBeAssignedToSections();
    for (const auto& button : MultiSelectButtons)
        button->SetActive(canAssign);
}

void SectionListItem::OnAssignSectionClicked()
{
    if (_levelSection)
        forSelectedMembers([&](SectionMember& member) { member.AddSectionMembership(_levelSection->SectionGuid); });
}

void SectionListItem::OnUnassignSectionClicked()
{
    if (_levelSection)
        forSelectedMembers([&](SectionMember& member) { member.RemoveSectionMembership(_levelSection->SectionGuid); });
}

void SectionListItem::OnEditClicked()
{
    if (_levelSection)
        sections().InspectSection(*_levelSection);
}

void SectionListItem::OnDeleteClicked()
{
    if (_levelSection)
        sections().DeleteSection(*_levelSection);
}

void SectionListItem::OnToggled()
{
    if (!_isSettingToggle && _levelSection)
        sections().SetShowing(*_levelSection, ShowSectionToggle->IsOn());
}

void SectionListItem::OnPointerClick()
{
    constexpr double doubleClick = 0.4; // as in the lists of levels and of animated things
    const double last = std::exchange(_lastClickTime, Time().Now);
    if (!_levelSection || last < 0 || Time().Now - last >= doubleClick)
        return;
    const auto members = sections().GetSectionMembers(_levelSection->SectionGuid);
    Vector3 sum;
    for (const ObjectPlacedInLevel* placed : members)
        sum += placed->GetCenterOfBoundsPosition();
    if (!members.empty())
        LevelEditorCameraManager::Instance()->FocusOnPosition(sum / static_cast<float>(members.size()));
}

// --- The list ---

void SectionConfigPanel::Describe(TypeOf<SectionConfigPanel>& type)
{
    type.Base<GamePanel>();
    type.Field("SectionListItemTemplate", &SectionConfigPanel::SectionListItemTemplate);
    type.Field("SectionListContainer", &SectionConfigPanel::SectionListContainer);
    type.Field("ShowAll", &SectionConfigPanel::ShowAll);
    type.Method("TogglePanel", &SectionConfigPanel::TogglePanel);
    type.Method("ShowAllToggled", &SectionConfigPanel::ShowAllToggled);
    type.Method("AddSection", &SectionConfigPanel::AddSection);
}

void SectionConfigPanel::OnStarted()
{
    for (Event<> changed : changes)
        GlobalEventManager::Instance()->AddEventListener(changed, this, &SectionConfigPanel::onLevelChanged);
    HidePanel();
}

void SectionConfigPanel::TogglePanel()
{
    Self().SetActive(!IsOpen());
    RefreshContents();
}

void SectionConfigPanel::ShowAllToggled()
{
    if (_isSettingToggle)
        return;
    sections().SetAllShowing(ShowAll->IsOn());
    RefreshContents();
}

void SectionConfigPanel::AddSection()
{
    sections().CreateSection();
    RefreshContents();
}

std::vector<SectionConfigPanel::Line> SectionConfigPanel::linesOfLevel()
{
    std::vector<Line> lines;
    for (LevelSection* section : sections().GetSections())
        lines.push_back({section, section->SectionName, sections().IsShown(*section)});
    return lines;
}

void SectionConfigPanel::OnLateFrame()
{
    if (std::exchange(_hasLevelChanged, false) && linesOfLevel() != _lines)
        RefreshContents();
}

void SectionConfigPanel::RefreshContents()
{
    if (!IsOpen())
        return;
    _lines = linesOfLevel();
    SectionListContainer->Self().DestroyChildren();
    for (const Line& line : _lines)
        App::Current()
            .World.Instantiate(*SectionListItemTemplate, Placement(SectionListContainer->Self()))
            .Populate(*line.Section);
    _isSettingToggle = true;
    ShowAll->SetOn(sections().AllSectionsShowing());
    _isSettingToggle = false;
}

} // namespace tarnwick
