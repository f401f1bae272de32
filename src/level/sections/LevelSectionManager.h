#pragma once
#include "core/input/TweenHash.h"
#include "engine/world/Routine.h"
#include "level/objects/InspectorInterfaces.h"
#include "net/schema/GlobalEventListener.h"
#include <set>

namespace tarnwick
{

class Character;
class LevelSection;
class ObjectPlacedInLevel;
class RobotSectionsEvent;
class SectionMember;

/// Stores which sections are shown, by their guids. In a story level without the arena, this is saved with the run, so
/// that the same rooms are shown after a restart.
///
/// In a match, the server tells its clients which sections are shown, and which robots belong to them.
class LevelSectionManager : public TavrinGlobalEventListenerSingleton<LevelSectionManager>,
                            public Listener<RobotSectionsEvent>
{
public:
    using GlobalEventListener::OnEvent;
    std::string ResourcesPathToLevelSectionTemplate;
    /// How members shrink when hidden, and grow when shown.
    TweenHash DisableAnimationHash, EnableAnimationHash;

    static void Describe(TypeOf<LevelSectionManager>& type);
    void OnStarted() override;
    void OnFrame() override;
    void OnLateFrame() override;

    void SetShowing(const std::string& sectionGuid, bool isOn);
    void SetShowing(const LevelSection& levelSection, bool isOn);
    /// For the editor. Shows a new section at once, because objects that are added to it must not disappear.
    void ShowNewSection(const std::string& sectionGuid);
    /// Not saved with the run.
    void SetAllShowing(bool setAllOn);
    bool IsShown(const std::string& levelSectionGuid) const { return _showingSections.contains(levelSectionGuid); }
    bool IsShown(const LevelSection& levelSection) const;
    bool AllSectionsShowing() const;
    /// The section that new objects join: the only one shown, if others are hidden. Otherwise empty.
    std::string GetDefaultSectionGuid() const;
    /// For the editor. Takes effect at the end of the frame, once for all objects that were placed in it. Copies stay
    /// in the sections of their originals, unless all of these are hidden or belong to another level.
    void AddToDefaultSection(SectionMember& newMember);
    bool HasEnableAnimation(const std::string& guid) const { return _sectionsWithEnableAnimation.contains(guid); }
    bool HasDisableAnimation(const std::string& guid) const { return _sectionsWithDisableAnimation.contains(guid); }
    const std::string& GetLastSectionNameShown() const { return _lastSectionNameShown; }

    /// On the server: the robot is only there while one of the sections is shown.
    void AddRobot(Character& robot, const SectionMember& sections) const;
    void OnEvent(ClientLoadedLevelEvent& event) override;
    void OnEvent(RobotSectionsEvent& event) override;

    // These consider only active objects of the scene.
    std::vector<LevelSection*> GetSections() const;
    std::vector<ToggleListOption> GetSectionOptions() const;
    /// The members of all shown sections.
    std::vector<ObjectPlacedInLevel*> GetVisibleObjects() const;
    std::vector<ObjectPlacedInLevel*> GetSectionMembers(const std::string& sectionID) const;

    // For the editor.
    void CreateSection() const;
    void InspectSection(LevelSection& levelSection) const;
    void DeleteSection(LevelSection& levelSection) const;

private:
    void onLevelSpawned();
    void showSavedSections(const std::vector<LevelSection*>& sections);
    void onLevelOpened() { SetAllShowing(true); }

    std::set<std::string> _showingSections, _sectionsWithDisableAnimation, _sectionsWithEnableAnimation;
    std::string _lastSectionNameShown;
    std::vector<Ref<SectionMember>> _newMembers;
};

} // namespace tarnwick
