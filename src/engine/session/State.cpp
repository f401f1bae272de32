#include "engine/session/State.h"
#include "engine/session/Session.h"

namespace tarnwick
{

void State::AddCallback(int property, Callback<> callback) { _callbacks.push_back({property, std::move(callback)}); }

void State::RemoveCallback(int property, const Callback<>& callback)
{
    for (size_t i = _callbacks.size(); i-- > 0;)
        if (_callbacks[i].Property == property && _callbacks[i].Call == callback)
        {
            _callbacks.erase(_callbacks.begin() + static_cast<ptrdiff_t>(i));
            return;
        }
}

bool State::mayWrite(int property) const
{
    if (_entity && _entity->IsOwner())
        return true;
    TheLog().Error("Only the owner can modify: '" + std::string(Type().Properties[static_cast<size_t>(property)].Name) +
                   "'");
    return false;
}

void State::wasChanged(int property)
{
    _changed.Add(property);
    _unsent.Add(property);
}

void State::callBack()
{
    if (_changed.IsEmpty())
        return;
    PropertySet changed;
    std::swap(changed, _changed); // changes made by the callbacks are reported in the next tick
    Entity& entity = *_entity;
    App& app = App::Current();
    app.Trail.push_back({"State", "ChangeCallback"});
    changed.Each(
        [&](int property)
        {
            for (size_t i = 0; entity._state.get() == this && i < _callbacks.size(); ++i)
                if (_callbacks[i].Property == property)
                {
                    try
                    {
                        Callback<> call = _callbacks[i].Call;
                        call();
                    }
                    catch (...)
                    {
                        app.LogFailure();
                    }
                }
        });
    app.Trail.pop_back();
}

void State::readPlaces()
{
    for (int index : Type().Places())
    {
        auto& place = Type().Properties[static_cast<size_t>(index)].In<PlaceProperty>(*this);
        const Object* object = place.Bound();
        if (!object)
            continue;
        PlaceProperty::Pose now{object->LocalPosition(), place._value.Rotation};
        bool turned = Type().Properties[static_cast<size_t>(index)].How.HasRotation &&
                      !(Dot(object->LocalRotation(), now.Rotation) > 0.999999f);
        if (turned)
            now.Rotation = object->LocalRotation();
        if (!turned && SquaredDistance(now.Position, place._value.Position) < 1e-10f)
            continue; // keep the old value, so that slow movement adds up
        place._value = now;
        wasChanged(index);
    }
}

void State::applyPlaces()
{
    for (int index : Type().Places())
    {
        auto& place = Type().Properties[static_cast<size_t>(index)].In<PlaceProperty>(*this);
        Object* object = place.Bound();
        if (!object)
            continue;
        if (object->LocalPosition() != place._value.Position)
            object->SetLocalPosition(place._value.Position);
        if (Type().Properties[static_cast<size_t>(index)].How.HasRotation &&
            object->LocalRotation() != place._value.Rotation)
            object->SetLocalRotation(place._value.Rotation);
    }
}

} // namespace tarnwick
