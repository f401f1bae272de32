#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

/// On every placed object but the sections themselves: switches it on while one of its sections is shown, or always
/// where it has none. It goes on listening while the object is off.
class SectionMember : public Component, public IStringToggleList
{
public:
    /// Guids, with commas between them.
    std::string Sections;

    static void Describe(TypeOf<SectionMember>& type);
    void OnStarted() override;
    void OnDestroyed() override;

    void CopyFrom(const SectionMember& sectionMember) { Sections = sectionMember.Sections; }
    /// For what a spawner makes; it gets a member if it has none.
    void CopyTo(Object& target) const;
    void SetSectionIDs(std::string sections) { Sections = std::move(sections); }
    void SetScaleTransitionsDisabled(bool disabled) { _isScaleTransitionsDisabled = disabled; }
    void AddSectionMembership(const std::string& sectionID);
    void RemoveSectionMembership(const std::string& sectionID);
    bool BelongsTo(const std::string& sectionID) const;
    bool ShouldShowSection() const;
    /// One empty piece for none.
    std::vector<std::string> GetSectionGUIDs() const;
    /// Until the editor shows all such again.
    void SetTemporarilyHidden();
    bool IsTemporarilyHidden() const { return _isTemporarilyHidden; }
    void RefreshEnabled();

    std::vector<ToggleListOption> GetOptions(const std::string& fieldName) override;
    bool IsOptionSelected(const std::string& option, const std::string&) override { return BelongsTo(option); }
    bool HasOptions(const std::string&) override { return true; }

private:
    void store(std::string sections);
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
