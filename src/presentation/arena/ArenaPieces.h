#pragma once
#include "engine/render/MeshRenderer.h"
#include "engine/world/App.h"

namespace tarnwick
{

// Components that adapt parts of the stadium to the current level.

/// Gives its renderer the material for the level's style.
class ArenaMaterialSwapper : public Component
{
public:
    bool IsUpgradeRoom = false;

    static void Describe(TypeOf<ArenaMaterialSwapper>& type);
    void OnCreated() override { _renderer = Find<MeshRenderer>(); }
    void OnStarted() override;

private:
    void refresh();
    Ref<MeshRenderer> _renderer;
};

/// Shows the banners that the level selects. If there are none of that kind, the previous ones stay.
class ArenaBannerSwapper : public Component
{
public:
    /// Indexed by BannerStyle.
    std::vector<std::shared_ptr<Mesh>> MeshAlternatives;
    Ref<MeshRenderer> BannerMeshFilter;

    static void Describe(TypeOf<ArenaBannerSwapper>& type);
    void OnStarted() override;

private:
    void refresh();
};

/// Shows its object only if the level selects a form of the stadium that the object belongs to.
class ShowHideArenaMesh : public Component
{
public:
    bool IsSimpleLower = false, IsSimpleUpper = false, IsDetailedLower = false, IsDetailedUpper = false;

    /// Starts after the other components on its object. They would not start, and so would never listen, if it hid the
    /// object first.
    static constexpr int StartStage = 110;
    static void Describe(TypeOf<ShowHideArenaMesh>& type);
    void OnStarted() override;

private:
    void refresh();
};

/// Hides its object in levels that hide the arena.
class HideIfLevelHidesArena : public Component
{
public:
    /// If true, the object is hidden in all multiplayer games and in no others, whatever the level says.
    bool HideOnlyInMultiplayer = false;

    /// Must listen before the start-up code spawns a level.
    static constexpr int StartStage = 0;
    static void Describe(TypeOf<HideIfLevelHidesArena>& type);
    void OnStarted() override;

private:
    void refresh();
};

/// Moves everything below its object that is purely visual to the object's layer. This is for nested templates, which
/// have layers of their own. Objects with colliders keep their layer.
class SpreadsLayer : public Component
{
public:
    static void Describe(TypeOf<SpreadsLayer>&) {}
    void OnCreated() override;
};

/// The editor's switch for hiding the arena. It is always hidden, because the level's type decides this.
class HideArenaToggle : public Component
{
public:
    static void Describe(TypeOf<HideArenaToggle>& type);
    void OnToggleChanged();
    void OnCreated() override { Self().SetActive(false); }
};

} // namespace tarnwick
