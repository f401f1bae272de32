#pragma once

namespace tarnwick
{

/// The speakers. The numbers are stored in files; the speech sheets use the names.
enum class SpeakerNames : int
{
    Zerozevidizo,
    AnalysisBot,
    VictoryAnnouncer,
    HelpVoice,
    GarbageRobot,
    Emperor,
    Ghost,
    NameAnnouncer,
    VolumeRobot,
    Cheering1Bit,
    Cheering100Bit,
    Cheering1000Bit,
    Cheering5000Bit,
    Cheering10000Bit,
    AudienceEmotes,
    FleetOverseer,
    WarCubes,
    FleetAnalysisBot1,
    FleetAnalysisBot2,
    FleetAnalysisBot3,
    FleetAnalysisBot4,
    FleetCaptain,
    PlayerEmote1,
    PlayerEmote2,
    PlayerEmote3,
    PlayerEmote4,
    PlayerEmote5,
    PlayerEmote6,
    PlayerEmote7,
    PlayerEmote8,
    RealtimeSubstitution,
    None,
    CaptainSniper,
    CaptainGatling,
    CaptainRam,
    BattleCruiserAI,
    FleetAdmiral,
    CaptainMissile
};

} // namespace tarnwick
