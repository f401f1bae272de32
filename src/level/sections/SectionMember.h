#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

/// On every placed object except sections. Activates the object while any of its sections is shown, or always if it has
/// none. It keeps listening while the object is inactive.
class SectionMember : public Component, public IStringToggleList
{
public:
    /// Guids, separated by commas.
    std::string Sections;

    static void Describe(TypeOf<SectionMember>& type);
    void OnStarted() override;

    void CopyFrom(const SectionMember& sectionMember) { Sections = sectionMember.Sections; }
    /// For objects that a spawner creates. Adds a SectionMember to the target if it has none.
    void CopyTo(Object& target) const;
    void SetSectionIDs(std::string sections) { Sections = std::move(sections); }
    /// Also in the values that are saved with the level.
    void StoreSectionIDs(std::string sections);
    /// Its size is the same as before, but its local scale can be different. `scaleBefore` is the old one.
    void OnJoinedMoveGroup(const Vector3& scaleBefore);
    void SetScaleTransitionsDisabled(bool disabled) { _isScaleTransitionsDisabled = disabled; }
    void AddSectionMembership(const std::string& sectionID);
    void RemoveSectionMembership(const std::string& sectionID);
    bool BelongsTo(const std::string& sectionID) const;
    bool ShouldShowSection() const;
    /// Contains a single empty string if there are no sections.
    std::vector<std::string> GetSectionGUIDs() const;
    /// Lasts until the editor shows all temporarily hidden objects again.
    void SetTemporarilyHidden();
    bool IsTemporarilyHidden() const { return _isTemporarilyHidden; }
    void RefreshEnabled();

    std::vector<ToggleListOption> GetOptions(const std::string& fieldName) override;
    bool IsOptionSelected(const std::string& option, const std::string&) override { return BelongsTo(option); }
    bool HasOptions(const std::string&) override { return true; }

private:
    void onUnhide();
    bool hasTransition(bool whenShown) const;
    void show();
    void hide();
    void onShrunk();

    Vector3 _startScale{1, 1, 1};
    bool _isScaledDown = false, _isShrinking = false;
    bool _hasEverRefreshedVisibility = false;
    bool _isScaleTransitionsDisabled = false;
    bool _isTemporarilyHidden = false;
};

} // namespace tarnwick
