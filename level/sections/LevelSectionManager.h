#pragma once
#include "core/foundation/Singleton.h"
#include "core/input/TweenHash.h"
#include "level/objects/InspectorInterfaces.h"
#include <set>

namespace tarnwick
{

class LevelSection;
class ObjectPlacedInLevel;

/// Knows which sections are shown, by their guids. In a story level without the arena that belongs to the run, so that
/// a restart finds the same rooms.
class LevelSectionManager : public Singleton<LevelSectionManager>
{
public:
    std::string ResourcesPathToLevelSectionTemplate;
    /// How members shrink and grow.
    TweenHash DisableAnimationHash, EnableAnimationHash;

    static void Describe(TypeOf<LevelSectionManager>& type);
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

    void SetShowing(const std::string& sectionGuid, bool isOn);
    void SetShowing(const LevelSection& levelSection, bool isOn);
    /// In the editor: what is put into it must not vanish.
    void ShowNewSection(const std::string& sectionGuid);
    /// The run does not remember it.
    void SetAllShowing(bool setAllOn);
    bool IsShown(const std::string& levelSectionGuid) const { return _showingSections.contains(levelSectionGuid); }
    bool IsShown(const LevelSection& levelSection) const;
    bool AllSectionsShowing() const;
    /// The one that new objects join: the only one shown, where there are others. Else empty.
    std::string GetDefaultSectionGuid() const;
    bool HasEnableAnimation(const std::string& guid) const { return _sectionsWithEnableAnimation.contains(guid); }
    bool HasDisableAnimation(const std::string& guid) const { return _sectionsWithDisableAnimation.contains(guid); }
    const std::string& GetLastSectionNameShown() const { return _lastSectionNameShown; }

    // Of what is active in the scene.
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
};

} // namespace tarnwick
