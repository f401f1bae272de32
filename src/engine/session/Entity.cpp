/*
 * Binds an entity to a session and runs it there tick by tick. begin hands the replicated state to
 * the behaviours, and end takes everything back. In between, simulate drives the commands: a
 * controlling client executes its own at once and keeps them, while the owner executes those
 * received from a remote controller. Values received for smoothed properties take another path:
 * follow records them with their frames, and smooth blends them into the state. Callbacks may
 * detach the entity or change its control, so the code checks its members again after them.
 */
#include "engine/session/EntityBehaviour.h"
#include "engine/session/Replication.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTypes.h"

namespace tarnwick
{

namespace
{
constexpr size_t mostUnconfirmed = 120; // two seconds
constexpr int mostMissing = 60;         // ticks without commands, including their way here
} // namespace

void AddSessionTypes(Types& types) { types.Add<Entity>(); }

void Entity::Describe(TypeOf<Entity>& type)
{
    type.Field("TemplateId", &Entity::TemplateId);
    type.Field("StateType", &Entity::StateType);
}

// --- Behaviours ---

Entity* EntityBehaviour::entity() const
{
    // The search is repeated as long as none is found, so an Entity that is added later is still
    // noticed.
    Entity* known = _entity.Get();
    if (!known)
    {
        known = Find<Entity>();
        _entity = known;
    }
    return known;
}

Entity& EntityBehaviour::Net() const
{
    if (Entity* known = entity())
        return *known;
    throw MissingReference("this object has no Entity component");
}

bool EntityBehaviour::IsDetached() const
{
    // An attached entity without a state counts as detached too. The attachment is tested before
    // _session is used, because end clears both together.
    const Entity* known = entity();
    return !known || !known->IsAttached() || !known->State() || !known->_session->IsRunning() ||
           !known->_session->IsConnected();
}

template <class F>
void Entity::eachBehaviour(const char* callback, F&& call)
{
    World& world = App::Current().World;
    // If a callback ends the entity, _id becomes zero and the loop stops. It also stops if the
    // entity has been attached again under a new id. The index is compared with the current size
    // each time, since end empties the list.
    NetworkId id = _id; // one of the behaviours may detach the entity
    for (size_t i = 0; i < _behaviours.size() && _id == id; ++i)
        if (EntityBehaviour* behaviour = _behaviours[i].Get())
            world.Guard(*behaviour, callback, [&] { call(*behaviour); });
}

// --- Taking part ---

std::string Entity::Printed() const { return "[" + Name() + " " + ToText(_id) + "]"; }

bool Entity::IsOwner() const { return _session && _session->IsServer(); }

void Entity::Attach() { TheSession().attach(*this); }

void Entity::Detach()
{
    if (_session)
        _session->detach(*this, false);
}

void Entity::OnDisabled()
{
    // An object that is merely switched off stays attached. Only a doomed one leaves the session
    // here.
    if (_session && IsDoomed())
        _session->detach(*this, true);
}

void Entity::OnDestroyed()
{
    if (_session)
        _session->detach(*this, true);
}

Entity::~Entity()
{
    if (_session) // OnDestroyed is not called if its object was never active
        _session->detach(*this, true);
}

void Entity::begin(Session& session, NetworkId id, std::unique_ptr<tarnwick::State> state)
{
    _session = &session;
    _id = id;
    _state = std::move(state);
    if (_state)
        _state->_entity = this;
    // The list is built anew at each attachment. Every behaviour gets the state before the first
    // Attached is called, so that callback can already use the other behaviours.
    _behaviours.clear();
    for (EntityBehaviour* behaviour : Self().All<EntityBehaviour>())
    {
        behaviour->takeState(_state.get());
        _behaviours.emplace_back(behaviour);
    }
    eachBehaviour("Attached", [](EntityBehaviour& behaviour) { behaviour.Attached(); });
}

void Entity::end()
{
    // Control is given up first, while session, id and state still exist, so ControlLost and
    // Detached can use them.
    setControl(false);
    eachBehaviour("Detached", [](EntityBehaviour& behaviour) { behaviour.Detached(); });
    // Behaviours keep a plain pointer to the state, so it must be set to null before the state is
    // destroyed.
    for (const Ref<EntityBehaviour>& behaviour : _behaviours)
        if (behaviour)
            behaviour->takeState(nullptr);
    _behaviours.clear();
    _state.reset();
    _session = nullptr;
    _id = {};
    _controller = nullptr;
    _isNew = false;
    _tracks.clear();
    forgetCommands();
}

void Entity::forgetCommands()
{
    _queued.clear();
    _commands.clear();
    // Without _executed, the owner makes no idle commands until a command of the next remote
    // controller has been executed.
    _executed = _confirmed = {};
    _lastFrame = 0;
}

// --- Control ---

void Entity::setControl(bool here)
{
    if (_hasControl == here)
        return;
    _hasControl = here;
    forgetCommands();
    if (here)
        eachBehaviour("ControlGained", [](EntityBehaviour& behaviour) { behaviour.ControlGained(); });
    else
        eachBehaviour("ControlLost", [](EntityBehaviour& behaviour) { behaviour.ControlLost(); });
    // The callbacks above may have detached the entity, so _session can be null by now.
    if (_session)
        _session->controlChanged(*this, here);
}

void Entity::TakeControl()
{
    if (_hasControl)
        return;
    // On a client this returns at once and the test below fails, so the call has no effect there.
    RevokeControl();
    if (IsOwner())
        setControl(true);
}

void Entity::AssignControl(Connection& to)
{
    if (_controller == &to)
        return;
    // The previous controller loses control even if the new connection turns out to be closed.
    // Then nobody controls the entity.
    RevokeControl();
    if (!IsOwner() || to.HasDisconnected())
        return;
    _controller = &to;
    if (!_isNew)
        _session->tellControl(*this, to, true);
}

void Entity::RevokeControl()
{
    if (!IsOwner())
        return;
    // The old controller must be told before the pointer to it is cleared.
    if (_controller && !_isNew)
        _session->tellControl(*this, *_controller, false);
    _controller = nullptr;
    // setControl returns early if a remote peer had control, because _hasControl is false here
    // then. So the commands of that peer must be dropped separately.
    forgetCommands();
    setControl(false);
}

// --- Commands ---

void Entity::QueueInput(CommandData& input)
{
    if (_hasControl)
        _queued.emplace_back(input.Whole());
}

void Entity::execute(Command& command, Execution execution)
{
    // Lets behaviours tell the first execution from a repeated one, as a command can be executed
    // several times on its controller.
    command._first = execution == Execution::First;
    eachBehaviour("ExecuteCommand",
                  [&](EntityBehaviour& behaviour)
                  {
                      try
                      {
                          behaviour.ExecuteCommand(command, execution == Execution::FromConfirmed);
                      }
                      catch (const WrongCommand& error)
                      {
                          if (!_controller)
                              throw;
                          _session->complain(*_controller, error.what()); // caused by the peer, not by our code
                      }
                  });
}

bool Entity::mayCommand() const
{
    // A client sends no commands while the server is silent, or while its own clock catches up after it was set back.
    // Otherwise its frames would stay ahead for good, and the server would refuse them all.
    int now = App::Current().Time.ServerFrame;
    // With _heardFrame at 70, a client may command up to frame 100. It also needs a frame newer
    // than its last command.
    return _session && (IsOwner() || (now > _lastFrame && now <= _session->_heardFrame + MostAhead));
}

void Entity::simulate()
{
    if (!IsActiveAndEnabled())
        return;
    // Behaviours that are inactive or have not started are skipped here. execute has no such
    // filter of its own.
    auto step = [&](const char* callback, void (EntityBehaviour::*call)())
    {
        eachBehaviour(callback,
                      [&](EntityBehaviour& behaviour)
                      {
                          if (behaviour.IsActiveAndEnabled() && behaviour.HasStarted())
                              (behaviour.*call)();
                      });
    };
    bool isOwner = IsOwner();
    if (isOwner)
        step("SimulateOwner", &EntityBehaviour::SimulateOwner);
    if (_hasControl)
    {
        // Taking the result out of _confirmed makes sure that it is applied only once. If it
        // belongs to frame 10 and frames 11 to 14 are unconfirmed, the state goes back to 10 and
        // those four are executed again. The loop runs over a copy, because a callback may clear
        // _commands.
        if (Hold<Command> back = std::exchange(_confirmed, {}))
        {
            execute(*back, Execution::FromConfirmed);
            for (const Hold<Command>& command : std::vector<Hold<Command>>(_commands.begin(), _commands.end()))
                execute(*command, Execution::Again);
        }
        if (mayCommand())
            step("SimulateController", &EntityBehaviour::SimulateController);
        std::vector<Hold<Command>> queued;
        // Input that is queued while these commands execute goes into the emptied list and waits
        // for the next tick.
        std::swap(queued, _queued);
        // Two commands queued in server frame 200 after a last frame of 199 get the frames 200 and
        // 201.
        for (const Hold<Command>& command : queued)
        {
            if (!_session)
                return; // the previous command has destroyed or detached it
            // Never use the same frame twice, because actions happen once per frame.
            _lastFrame = command->_frame = std::max(_lastFrame + 1, App::Current().Time.ServerFrame);
            if (!isOwner)
            {
                _commands.push_back(command);
                // If confirmations stay away, the oldest command is given up, which limits how
                // many are repeated after a correction.
                if (_commands.size() > mostUnconfirmed)
                    _commands.pop_front();
            }
            execute(*command, Execution::First);
        }
    }
    else if (isOwner && (_controller || _executed))
    {
        if (_commands.empty())
            step("MissingCommand", &EntityBehaviour::MissingCommand);
        // If the controller's line hangs, or if it has left, the entity stands idle. Otherwise a robot would hang in
        // the air, and stay behind when its lift leaves. The frames of these commands stay behind the controller's own,
        // so that those are accepted again as soon as they arrive.
        const int now = App::Current().Time.ServerFrame;
        // If the last frame is 1000, idling starts at 1061 with frame 1001, and goes on by one
        // frame per tick. After a jump of the clock to 1500 it would continue at 1380, which is
        // 1500 - MostBehind.
        if (_commands.empty() && _executed && now - _lastFrame > mostMissing)
        {
            _lastFrame = std::max(_lastFrame + 1, now - MostBehind);
            // The idle command has the type of the last real one, but does not replace it in
            // _executed.
            const Hold<Command> idle(Command::create(_executed->Type().Id));
            idle->_frame = _lastFrame;
            execute(*idle, Execution::First);
        }
        // One command per tick keeps pace with the controller. Two per tick shorten a queue that
        // has fallen behind.
        for (int left = Replication::AreCommandsLate(*this) ? 2 : 1; left > 0 && !_commands.empty(); --left)
        {
            // The command is held and removed first, because executing it may clear the queue.
            Hold<Command> command = _commands.front();
            _commands.pop_front();
            execute(*command, Execution::First);
            if (_session && _controller)
                _executed = command;
        }
    }
}

void Entity::hear(NetworkEvent& event)
{
    eachBehaviour("OnEvent", [&](EntityBehaviour& behaviour) { event.Type().Dispatch(event, behaviour); });
}

// --- Smoothing ---

void Entity::follow(int property, const SchemaObject& from, int frame)
{
    auto known =
        std::find_if(_tracks.begin(), _tracks.end(), [&](const Track& track) { return track.Property == property; });
    if (known == _tracks.end())
    {
        // A new track starts with the value that the state has now, dated one frame earlier, so
        // the blend begins there and does not jump.
        Track track{property, {}};
        Track::Sample now{frame - 1, {}};
        _state->Type().Numbers(*_state, property, now.Values);
        track.Samples.push_back(now);
        known = _tracks.insert(_tracks.end(), std::move(track));
    }
    std::vector<Track::Sample>& samples = known->Samples;
    // Nothing is sent while a value does not change. So after a long gap, assume that the old value lasted until just
    // before this one.
    constexpr int longestPause = 6;
    // After a sample at frame 100, one at 110 adds a copy of the old value at 109, so the change
    // takes one frame instead of ten. One at 106 is blended over all six frames.
    if (frame - samples.back().Frame > longestPause)
    {
        Track::Sample rest = samples.back();
        rest.Frame = frame - 1;
        samples.push_back(rest);
    }
    Track::Sample sample{frame, {}};
    _state->Type().Numbers(from, property, sample.Values);
    samples.push_back(sample);
}

void Entity::smooth(int frame)
{
    for (Track& track : _tracks)
    {
        std::vector<Track::Sample>& samples = track.Samples;
        // Afterwards samples[1], if there is one, lies after the wanted frame. One sample always
        // remains.
        while (samples.size() > 1 && samples[1].Frame <= frame)
            samples.erase(samples.begin());
        const PropertyInfo& info = _state->Type().Properties[static_cast<size_t>(track.Property)];
        float shown[7], before[7];
        std::copy_n(samples[0].Values, 7, shown);
        if (samples.size() > 1 && frame > samples[0].Frame)
        {
            // Here the frame lies strictly between both samples, so the divisor is positive. With
            // samples at 100 and 104, frame 101 gives t = 0.25.
            const float *a = samples[0].Values, *b = samples[1].Values;
            float t =
                static_cast<float>(frame - samples[0].Frame) / static_cast<float>(samples[1].Frame - samples[0].Frame);
            // A move longer than Snap is shown at once instead of gliding: with a Snap of 3, a
            // distance of 4 jumps, since 16 > 9. Zero turns this off.
            Vector3 from(a[0], a[1], a[2]), to(b[0], b[1], b[2]);
            if (info.Kind == PropertyKind::Float)
            {
                float between = info.How.IsAngle ? LerpAngle(a[0], b[0], t) : Lerp(a[0], b[0], t);
                // Blending infinite values can give something that is not a number. The newer
                // value is taken then.
                shown[0] = std::isfinite(between) ? between : b[0];
            }
            else if (info.How.Snap > 0 && SquaredDistance(from, to) > info.How.Snap * info.How.Snap)
                std::copy_n(b, 7, shown);
            else
            {
                Vector3 between = Lerp(from, to, t);
                std::copy_n(&between.X, 3, shown);
                if (info.How.HasRotation)
                {
                    Quaternion turned = Slerp({a[3], a[4], a[5], a[6]}, {b[3], b[4], b[5], b[6]}, t);
                    std::copy_n(&turned.X, 4, shown + 3);
                }
            }
        }
        // Only the numbers that this property uses are compared, and an equal value is not marked
        // as changed.
        int count = _state->Type().Numbers(*_state, track.Property, before);
        if (!std::equal(shown, shown + count, before))
        {
            _state->Type().SetNumbers(*_state, track.Property, shown);
            _state->_changed.Add(track.Property);
        }
    }
    // The last value has been written to the state above, so a finished track can go. The next
    // value received starts a new one from there.
    std::erase_if(_tracks,
                  [&](const Track& track) { return track.Samples.size() == 1 && track.Samples[0].Frame <= frame; });
}

} // namespace tarnwick
