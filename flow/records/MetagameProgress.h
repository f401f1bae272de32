#pragma once

namespace tarnwick
{

/// How far the story has come. Stored by number. A chapter begins with the first of its block.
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
