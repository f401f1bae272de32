#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

/// Shows the trophies of completed challenges. Several shelves share them: each starts where the previous one ends.
class TrophyShelf : public Component
{
public:
    int NumTrophiesPerShelf = 2;
    int ShelfTrophyStartIndex = 0;
    bool HideShelfIfNoTrophies = false;
    /// The first and last position on the shelf.
    Ref<Object> SpawnStart, SpawnEnd;
    Ref<Object> TrophyHolder;

    static void Describe(TypeOf<TrophyShelf>& type);
    void OnStarted() override;

private:
    void refresh();
};

} // namespace tarnwick
