/*
 * Decides whether a placed object is active, from the sections whose ids it keeps in one
 * comma-separated string. Changes of membership, section events and temporary hiding lead to
 * RefreshEnabled, which compares the wanted state with the present one and calls show or hide when
 * they differ. Those two either switch the object at once or let a TweenMover scale it. While it
 * shrinks, the object is still active but already counts as hidden, and the flags for this are
 * shared by show, hide and onShrunk.
 */
#include "level/sections/SectionMember.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/TweenMover.h"
#include "editor/EditorVisibility.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/LevelSectionManager.h"
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "robot/character/Character.h"

namespace tarnwick
{

namespace
{
// Both directions use this size: show starts to grow from it, and hide shrinks to it.
constexpr Vector3 shrunkScale{0.05f, 0.05f, 0.05f};

// Uses the mover that the object already has, so the way back up goes to the same one that is
// scaling it down.
TweenMover& moverOf(Object& object)
{
    TweenMover* mover = object.Find<TweenMover>();
    return mover ? *mover : object.Add<TweenMover>();
}
} // namespace

void SectionMember::Describe(TypeOf<SectionMember>& type)
{
    type.Field("Sections", &SectionMember::Sections).IncludeInLevelEditor();
}

void SectionMember::OnStarted()
{
    // Has to be read before the first refresh, because show can replace the local scale and later
    // grows back to this one.
    _startScale = Self().LocalScale();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>(); placed && GameModeManager::IsInLevelEditor())
    {
        placed->AddValueChangedListener({*this, [this](const std::string&) { RefreshEnabled(); }});
        // A loaded object keeps the ids it was saved with, even if it has none.
        if (!placed->WasLoadedFromSaveFile())
            LevelSectionManager::Instance()->AddToDefaultSection(*this);
    }
    events.AddEventListener(GlobalEvents::SectionVisibilityChanged, this, &SectionMember::RefreshEnabled);
    events.AddEventListener(GlobalEvents::LevelEditorHidingSpecialObjectsChanged, this, &SectionMember::RefreshEnabled);
    events.AddEventListener(GlobalEvents::SectionAboutToBeDeleted, this, &SectionMember::RemoveSectionMembership);
    // The first refresh does not happen within this call. The object can be gone by the time it
    // runs, so the callback holds a Ref and tests it.
    After(0.01,
          [self = Ref(this)]
          {
              if (self)
                  self->RefreshEnabled();
          });
}

void SectionMember::OnJoinedMoveGroup(const Vector3& scaleBefore)
{
    // An animation may be scaling it at this moment, so its present scale is not the one to grow to.
    const Vector3 scale = Self().LocalScale();
    // Scales the stored size by the same ratio as the present one. If the object had shrunk to 0.5
    // and the group turns that into 0.25, the ratio is 0.5, and a stored 1 becomes 0.5. An axis
    // that was 0 has no ratio and keeps its stored value.
    for (int axis = 0; axis < 3; ++axis)
        if (scaleBefore[axis] != 0)
            _startScale[axis] *= scale[axis] / scaleBefore[axis];
}

void SectionMember::CopyTo(Object& target) const
{
    SectionMember* member = target.Find<SectionMember>();
    (member ? *member : target.Add<SectionMember>()).CopyFrom(*this);
}

// ShouldShowSection and hasTransition test for an empty string first, so they never look up the
// single empty id that it would give.
std::vector<std::string> SectionMember::GetSectionGUIDs() const { return Split(Sections, ','); }

bool SectionMember::BelongsTo(const std::string& sectionID) const
{
    // Searches the joined text without splitting it, which relies on no id being part of another.
    // An empty id would be found in any text, so it is ruled out first.
    return !sectionID.empty() && Sections.find(sectionID) != std::string::npos;
}

// Changes the field and the saved value. AddSectionMembership and RemoveSectionMembership refresh
// the object themselves afterwards.
void SectionMember::StoreSectionIDs(std::string sections)
{
    Sections = std::move(sections);
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>())
        placed->SetCustomInspectorStringValue("SectionMember", "Sections", Sections);
}

void SectionMember::AddSectionMembership(const std::string& sectionID)
{
    if (BelongsTo(sectionID))
        return;
    // The first id goes in without a comma, since a leading one would split into an additional
    // empty id.
    StoreSectionIDs(Sections.empty() ? sectionID : Sections + "," + sectionID);
    RefreshEnabled();
}

// Also runs when a section is about to be deleted. Members that do not belong to it leave at the
// first test.
void SectionMember::RemoveSectionMembership(const std::string& sectionID)
{
    if (!BelongsTo(sectionID))
        return;
    // Splitting and joining removes the comma together with the id: "a,b,c" without b becomes
    // "a,c". When the last id goes, the string is empty, and the object counts as one without
    // sections.
    std::vector<std::string> guids = GetSectionGUIDs();
    std::erase(guids, sectionID);
    StoreSectionIDs(Join(guids, ","));
    RefreshEnabled();
}

bool SectionMember::ShouldShowSection() const
{
    return Sections.empty() || std::ranges::any_of(GetSectionGUIDs(), [](const std::string& guid)
                                                   { return LevelSectionManager::Instance()->IsShown(guid); });
}

void SectionMember::SetTemporarilyHidden()
{
    _isTemporarilyHidden = true;
    RefreshEnabled();
    // The listener is good for one event, so the next temporary hiding registers again.
    GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::LevelEditorUnhideTemporarilyHiddenItems, this,
                                                         &SectionMember::onUnhide);
}

void SectionMember::onUnhide()
{
    _isTemporarilyHidden = false;
    // Refreshes instead of calling show, because the object's sections may be hidden by now.
    RefreshEnabled();
}

void SectionMember::RefreshEnabled()
{
    const bool hidesAsSpecial = GameModeManager::IsInLevelEditor() && Find<LevelEditorHideWithSpecialObjects>() &&
                                LevelEditorObjectPlacementManager::Instance()->IsHidingSpecialObjects();
    const bool isShown = !_isTemporarilyHidden && ShouldShowSection() && !hidesAsSpecial;
    // A shrinking object is active but counts as hidden. If it is wanted again, show runs and
    // turns it round; if it is still unwanted, the shrinking is not started a second time.
    if (isShown != (Self().IsActiveSelf() && !_isShrinking))
        isShown ? show() : hide();
    // Set after the switch above, because hide reads it: an object that its first refresh hides
    // disappears at once, without shrinking or waiting.
    _hasEverRefreshedVisibility = true;
}

bool SectionMember::hasTransition(bool whenShown) const
{
    // A zone that was still growing would miss enemies who die as soon as they appear.
    if (_isScaleTransitionsDisabled || GameModeManager::IsInLevelEditor() || Find<LevelEditorBaseTrigger>())
        return false;
    const LevelSectionManager& manager = *LevelSectionManager::Instance();
    // One section with the animation is enough, and an object without sections has the transition
    // too.
    return Sections.empty() || std::ranges::any_of(GetSectionGUIDs(),
                                                   [&](const std::string& guid) {
                                                       return whenShown ? manager.HasEnableAnimation(guid)
                                                                        : manager.HasDisableAnimation(guid);
                                                   });
}

void SectionMember::show()
{
    Self().SetActive(true);
    // An object that is still shrinking grows back from its current size.
    const bool wasShrinking = std::exchange(_isShrinking, false);
    // An interrupted shrink is animated back even where hasTransition would say no.
    if (wasShrinking || hasTransition(true))
    {
        if (!wasShrinking)
            Self().SetLocalScale(shrunkScale);
        moverOf(Self()).ScaleTo(_startScale, LevelSectionManager::Instance()->EnableAnimationHash);
    }
    else if (_isScaledDown)
        Self().SetLocalScale(_startScale);
    // The flag outlives the shrinking. An object that was switched off at the small size needs its
    // scale restored by the next show, even if that one has no transition.
    _isScaledDown = false;
}

void SectionMember::hide()
{
    // During a fight, a client can hear that an act is over before it hears of the last death in it. That robot must
    // still fall.
    constexpr double timeToFall = 3;
    // Stays null on the first refresh and on anything but a client, so the delay below does not
    // apply there.
    const Character* robot = _hasEverRefreshedVisibility && TheSession().IsClient() ? Find<Character>() : nullptr;
    if (robot && GameFlowManager::Instance()->HasRoundStarted())
        return After(timeToFall,
                     [this, robot]
                     {
                         // Things can change during the wait. A robot that has died is left as it
                         // is, and one whose section is shown again stays active.
                         if (robot->IsAlive() && !ShouldShowSection())
                             Self().SetActive(false);
                     });
    if (!_hasEverRefreshedVisibility || !hasTransition(false))
        return Self().SetActive(false);
    // Set before the scaling starts, so that onShrunk finds them set whenever it is called.
    _isShrinking = _isScaledDown = true;
    moverOf(Self()).ScaleTo(shrunkScale, LevelSectionManager::Instance()->DisableAnimationHash,
                            {this, &SectionMember::onShrunk});
}

void SectionMember::onShrunk()
{
    // Clears this flag but not _isScaledDown, because the object is still small and the next show
    // has to know.
    _isShrinking = false;
    Self().SetActive(false);
}

std::vector<ToggleListOption> SectionMember::GetOptions(const std::string&)
{
    return LevelSectionManager::Instance()->GetSectionOptions();
}

} // namespace tarnwick
