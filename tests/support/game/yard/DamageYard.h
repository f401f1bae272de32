#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"
#include "tests/support/game/yard/YardWeapon.h"

namespace tarnwick
{

/// A place to try out what weapons do to robots. The keys 1 to 4 strike, a click strikes what it points at, R brings
/// new robots, Space slows time down, and the right mouse button turns the camera. If left alone, it strikes by itself.
///
/// One robot is a reflection: it exists in a second game that learns of damage only through messages, and is shown
/// here.
class DamageYard : public Component
{
public:
    Ref<Object> DummyTemplate;
    std::vector<Ref<Object>> Stands;
    std::vector<Ref<YardWeapon>> Weapons;
    /// Where the reflection of the first robot is shown, and the scene that it is really in.
    Ref<Object> ReflectionStand;
    std::string ReflectionScene;
    /// Seconds until it starts to strike by itself.
    float Patience = 2.5f;
    /// True if somebody plays here. Then only the keys 1 to 4 strike, at the robot that the player looks at, and the
    /// yard leaves time and camera alone. New robots appear when all have fallen.
    bool IsGuest = false;

    DamageYard();
    ~DamageYard() override;
    static void Describe(TypeOf<DamageYard>& type);

    void OnStarted() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroyed() override;

private:
    class Elsewhere;
    void renew();
    bool haveAllFallen() const;
    void strikeByItself(size_t weapon);
    void strikeWhatIsSeen(size_t weapon);
    void strike(size_t weapon, const Vector3& target, const Vector3& direction);
    void turnCamera();

    std::unique_ptr<Elsewhere> _elsewhere;
    size_t _weapon = 0;
    double _restsUntil = 0;
    int _strikes = 0;
    float _yaw = 0, _pitch = 12, _distance = 0;
};

} // namespace tarnwick
