#pragma once

namespace tarnwick
{

/// The player's progress in the story. Stored as a number. Each block is a chapter and starts with that chapter's first
/// value.
enum class MetagameProgress : int
{
    P0_None,
    P1_EmperorArrived,

    P2_FirstHumanEscaped,
    P3_ReachedAlphaCentauri,
    P4_HarvestStarted,

    P5_DestroyedAlphaCentauri,
    P6_EnteredFleetBeacon,

    P7_CompletedTowerAssault,
    P8_SpawnedInBattleCruiser,
    P9_ArrivedInSolarSystem,

    P10_ConqueredBattlecruiser,
    P11_StartedSpaceCombat,
    P12_DefeatedStoryMode
};

} // namespace tarnwick
