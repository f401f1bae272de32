/*
 * Lets weapons strike a row of robots by key, by click or at random, brings new robots, and keeps
 * a second game in the same process whose robot is shown here as a copy of its voxels. Every
 * strike goes through strike(), which counts it, chooses side and tilt, and postpones the next
 * automatic one. OnFrame handles the keys first, then either the short rules for a guest or the
 * full ones, and last passes time to the second game and copies its voxels. Code that works on the
 * second game's world or session must enter its App first.
 */
#include "tests/support/game/yard/DamageYard.h"
#include "engine/app/Engine.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/SeveredBodyPart.h"
#include "tests/support/game/yard/YardPeer.h"
#include "tests/support/game/yard/YardTypes.h"

namespace tarnwick
{

namespace
{
// Works on whichever App is current: renew() clears this game with it, and Elsewhere::Renew clears
// the second one after entering it.
void removePieces()
{
    for (SeveredBodyPart* piece : App::Current().World.All<SeveredBodyPart>())
        piece->Remove();
}
} // namespace

/// The second game: a client of this one, without graphics, sound or input.
class DamageYard::Elsewhere
{
public:
    Elsewhere(const AppSettings& settings, const std::string& scene) : _network(LocalNetwork::Make()), _app(settings)
    {
        // Must come before `there`: the session that becomes the server is the one of this game.
        // The second game's session becomes a client later, in Pass.
        TheSession().StartServer(_network->Server(), "Yard");
        App::Entered there(_app);
        AddEngine(_app);
        AddGameAndYard(_app);
        _app.World.LoadScene(scene);
        _app.Frame(0); // loads the scene
    }
    void Pass(float seconds)
    {
        _network->Pass(seconds);
        {
            App::Entered there(_app);
            Session& session = TheSession();
            // Joining takes several frames: the client starts once a scene is loaded, then waits
            // for an offer. _hasAsked keeps it from asking again while the answer is on its way.
            if (!session.IsRunning() && _app.World.SceneName() != "")
                session.StartClient(_network->Client());
            else if (!session.IsConnected() && !_hasAsked && !session.Offers().empty())
                session.Join(session.Offers()[0].Id), _hasAsked = true;
        }
        _app.Frame(seconds);
    }
    /// Shows a copy of all voxels of the other game here, moved by `offset`.
    void Reflect(Object& stand, const Vector3& offset)
    {
        std::vector<MechBodyPart*> real;
        {
            App::Entered there(_app);
            real = _app.World.All<MechBodyPart>();
        }
        for (; _shown.size() > real.size(); _shown.pop_back())
            _shown.back()->Self().Destroy();
        _shown.resize(real.size());
        for (size_t i = 0; i < real.size(); ++i)
        {
            const Frame& from = *real[i]->GetCurrentFrame();
            // Copies are matched to parts by index alone. A slot that is new, or whose part now
            // has another size, gets a fresh volume.
            if (!_shown[i] || _shown[i]->GetCurrentFrame().Size() != from.Size())
                remake(_shown[i], stand, from);
            Frame& frame = _shown[i]->GetCurrentFrame();
            _shown[i]->Self().SetPose(from.Position() + offset, from.Self().Rotation());
            // The pose is already set, so a part that only moved is up to date. Chunks are rebuilt
            // just for changed voxels.
            if (frame.Voxels.All() == from.Voxels.All())
                continue;
            frame.Voxels = from.Voxels;
            frame.UpdateAllChunks();
        }
    }
    /// Replaces the robot there with a new one that is placed like the one here.
    void Renew(const Object& stand)
    {
        App::Entered there(_app);
        YardDummy* old = _app.World.First<YardDummy>();
        const Object* plan = _app.Resources.Template("bodies/YardDummy");
        if (!old || !plan)
            return;
        old->Self().DestroyNow();
        removePieces();
        _app.World.Instantiate(*plan, Placement(stand.Position(), stand.Rotation()));
    }

private:
    static void remake(Ref<Volume>& shown, Object& stand, const Frame& like)
    {
        if (shown)
            shown->Self().Destroy();
        App& here = App::Current();
        shown = here.World.Create("Voxels", &stand).Add<Volume>();
        // The world scale serves as local scale, so sizes agree only if the stand itself is not
        // scaled.
        shown->Self().SetLocalScale(like.Self().WorldScale());
        shown->XSize = like.XSize, shown->YSize = like.YSize, shown->ZSize = like.ZSize;
        shown->Material = here.Resources.Load<Material>("materials/Voxels");
        shown->GenerateBasic(FillMode::None);
    }

    // Declared before _app and so destroyed after it: the second game can still use the network
    // while it ends.
    std::shared_ptr<LocalNetwork> _network;
    App _app;
    bool _hasAsked = false;
    std::vector<Ref<Volume>> _shown;
};

// Constructor and destructor are defined here because the unique_ptr needs the complete Elsewhere,
// which the header only declares.
DamageYard::DamageYard() = default;

DamageYard::~DamageYard() = default;

void DamageYard::Describe(TypeOf<DamageYard>& type)
{
    type.Field("DummyTemplate", &DamageYard::DummyTemplate);
    type.Field("Stands", &DamageYard::Stands);
    type.Field("Weapons", &DamageYard::Weapons);
    type.Field("ReflectionStand", &DamageYard::ReflectionStand);
    type.Field("ReflectionScene", &DamageYard::ReflectionScene);
    type.Field("Patience", &DamageYard::Patience);
    type.Field("IsGuest", &DamageYard::IsGuest);
}

void DamageYard::OnStarted()
{
    if (!ReflectionScene.empty())
    {
        AppSettings settings = App::Current().Settings;
        settings.Arguments.clear();
        settings.IsQuiet = true;
        // Has to exist before renew(), which also replaces the robot in the second game.
        _elsewhere = std::make_unique<Elsewhere>(settings, ReflectionScene);
    }
    renew();
}

void DamageYard::OnDestroyed() { _elsewhere.reset(); }

// A stand without a robot counts as fallen, so an empty yard is renewed too.
bool DamageYard::haveAllFallen() const
{
    return std::ranges::all_of(Stands,
                               [](const Ref<Object>& stand)
                               {
                                   const YardDummy* dummy = stand->FindBelow<YardDummy>();
                                   return !dummy || dummy->HasFallen();
                               });
}

void DamageYard::renew()
{
    removePieces();
    for (const Ref<Object>& stand : Stands)
    {
        stand->DestroyChildren();
        Object& dummy = App::Current().World.Instantiate(*DummyTemplate, Placement(*stand));
        // The number follows from the stand's place, 1 for the first child, so a new robot keeps
        // the number by which peers find it.
        dummy.Find<YardDummy>()->Number = 1 + stand->SiblingIndex();
    }
    if (_elsewhere)
        _elsewhere->Renew(*Stands.at(0));
    _strikes = 0;
    _restsUntil = Time().Now + Patience;
}

void DamageYard::OnFrame()
{
    const App& app = App::Current();
    const Input& input = app.Get<Input>();
    constexpr Key keys[] = {Key::Digit1, Key::Digit2, Key::Digit3, Key::Digit4};
    for (size_t i = 0; i < std::min(Weapons.size(), std::size(keys)); ++i)
        if (input.WentDown(keys[i]))
            IsGuest ? strikeWhatIsSeen(i) : strikeByItself(i);
    if (IsGuest)
    {
        // While a robot stands, the deadline keeps moving ahead. With a Patience of 2.5, new
        // robots therefore come 5 seconds after the last one fell.
        if (!haveAllFallen())
            _restsUntil = Time().Now + 2 * Patience;
        else if (Time().Now > _restsUntil)
            renew();
        return;
    }
    if (input.WentDown(Key::R))
        renew();
    if (input.WentDown(Key::Space))
        Time().Scale = Time().Scale < 1 ? 1 : 0.1f;
    if (const Camera* camera = Camera::Main(); camera && input.MouseWentDown(0))
    {
        const Ray ray = camera->RayThroughPixel(input.MousePosition());
        const Cast look = Cast::Along(ray.Origin, ray.Direction, 75).In(app.Layers.Mask({"BodyPart"})).WithTriggers();
        if (const Hit hit = app.Get<Physics>().First(look))
            strike(_weapon, hit.Point, ray.Direction);
    }
    if (Time().Now > _restsUntil)
    {
        constexpr int strikesToRuin = 14;
        if (_strikes >= strikesToRuin || haveAllFallen())
            renew();
        else
            strikeByItself(static_cast<size_t>(Chance().Int(0, static_cast<int>(Weapons.size()))));
        // Replaces the longer rest that strike() or renew() has just set. Automatic strikes follow
        // each other after 1.6 seconds, while a strike by hand still brings a rest of Patience.
        _restsUntil = Time().Now + 1.6;
    }
    if (_elsewhere)
    {
        _elsewhere->Pass(Time().Delta);
        _elsewhere->Reflect(*ReflectionStand, ReflectionStand->Position() - Stands[0]->Position());
    }
}

void DamageYard::strikeByItself(size_t weapon)
{
    // Only parts of robots that still stand are candidates, and those with a negative GetMinVoxelY
    // are left out. If none remains, no strike is made or counted.
    std::vector<MechBodyPart*> parts;
    for (const Ref<Object>& stand : Stands)
        for (MechBodyPart* part : stand->AllBelow<MechBodyPart>())
            if (part->GetMinVoxelY() >= 0 && !part->FindAbove<YardDummy>()->HasFallen())
                parts.push_back(part);
    if (parts.empty())
        return;
    const Vector3 target = Chance().Pick(parts)->GetVolumeWorldCenterPosition();
    strike(weapon, target, Camera::Main() ? target - Camera::Main()->Position() : Vector3(0, 0, -1));
}

void DamageYard::strikeWhatIsSeen(size_t weapon)
{
    const Camera* camera = Camera::Main();
    if (!camera)
        return;
    constexpr float reach = 30;
    const MechBodyPart* nearest = nullptr;
    // Shrinks with each better part: of two parts at 25 and 10 degrees, the second wins in either
    // order.
    float smallest = 40; // degrees from the middle of the view
    for (const Ref<Object>& stand : Stands)
        for (const MechBodyPart* part : stand->AllBelow<MechBodyPart>())
        {
            const Vector3 way = part->GetVolumeWorldCenterPosition() - camera->Position();
            const float angle = AngleBetween(way, camera->Forward());
            if (part->GetMinVoxelY() >= 0 && way.Length() < reach && angle < smallest)
                nearest = part, smallest = angle;
        }
    if (nearest)
        strike(weapon, nearest->GetVolumeWorldCenterPosition(), camera->Forward());
}

void DamageYard::strike(size_t weapon, const Vector3& target, const Vector3& direction)
{
    _weapon = weapon;
    // Counted before it is used below, so the first strike after renew() has number 1: side -62,
    // tilt 35. Two sides and five tilts give ten different strikes before they repeat.
    ++_strikes;
    _restsUntil = Time().Now + Patience;
    constexpr float tilts[] = {0, 35, 160, 90, 200};
    // Alternates between the sides, so that the weapon passes the camera instead of coming out of it.
    constexpr float aside = 62;
    // Drops an upward slope and halves a downward one before normalizing: a Y of 0.4 becomes 0,
    // and -0.6 becomes -0.3.
    const Vector3 level = Vector3(direction.X, std::min(direction.Y, 0.0f) * 0.5f, direction.Z).Unit();
    const Quaternion turn = Quaternion::FromEuler({0, _strikes % 2 == 0 ? aside : -aside, 0});
    Weapons.at(weapon)->Strike(target, turn * level, tilts[_strikes % std::size(tilts)]);
}

void DamageYard::OnLateFrame()
{
    if (!IsGuest)
        turnCamera();
}

void DamageYard::turnCamera()
{
    Camera* camera = Camera::Main();
    const Input& input = App::Current().Get<Input>();
    if (!camera)
        return;
    const Vector3 centre(0, 2.1f, 0);
    // Zero means that the camera has not been read yet. The angles and the distance are then taken
    // from where the scene placed it, so that it does not jump. The clamp below keeps the distance
    // at 4 or more, so this happens once.
    if (_distance == 0)
    {
        const Vector3 way = centre - camera->Position();
        _distance = way.Length();
        _yaw = std::atan2(way.X, way.Z) / DegreesToRadians;
        _pitch = std::atan2(-way.Y, std::hypot(way.X, way.Z)) / DegreesToRadians;
    }
    if (input.IsMouseHeld(1))
    {
        _yaw += input.MouseMovement().X * 0.3f;
        _pitch = std::clamp(_pitch + input.MouseMovement().Y * 0.3f, -5.0f, 80.0f);
    }
    _distance = std::clamp(_distance - input.Wheel() * 0.75f, 4.0f, 30.0f);
    const Quaternion turn = Quaternion::FromEuler({_pitch, _yaw, 0});
    camera->Self().SetPose(centre - turn * Vector3::Forward() * _distance, turn);
}

} // namespace tarnwick
