#pragma once
#include "engine/session/Pooled.h"
#include <span>
#include <stdexcept>

namespace tarnwick
{

class Command;

/// A part of a command. Anyone who holds the command may write it.
class CommandData : public SchemaObject
{
public:
    Command& Whole() const { return *_whole; }

private:
    friend class Command;
    Command* _whole = nullptr;
};

/// Thrown when an entity gets a type of command that it does not understand.
class WrongCommand : public std::runtime_error
{
public:
    WrongCommand() : std::runtime_error("an entity received a command of the wrong type") {}
};

/// What the controller of an entity wants it to do in one tick. Both the controller and the owner execute it. The
/// owner's result then corrects the controller's prediction.
class Command : public Pooled
{
public:
    /// Throws WrongCommand if this is another type of command, because peers may send any type.
    template <class C>
    C& As()
    {
        if (auto* as = dynamic_cast<C*>(this))
            return *as;
        throw WrongCommand();
    }
    /// The tick of the session's clock in which it was queued.
    int ServerFrame() const { return _frame; }
    /// False if it is executed again after a correction. Sounds, animations and events belong to the first execution.
    bool IsFirstExecution() const { return _first; }

    /// Input, result and local result.
    std::span<CommandData* const> Parts() const { return {_parts, static_cast<size_t>(_partCount)}; }

protected:
    static Command& create(int type);
    void adopt(CommandData& part) { part._whole = this, _parts[_partCount++] = &part; }
    template <class Part>
    struct Opens
    {
        explicit Opens(const Command& whole) { whole.open(Part::TypeId); }
    };
    void forget() override { _frame = 0, _first = true; }

private:
    friend class Session;
    friend class Entity;
    friend class Replication;
    /// Sets the type of the next object that is created on this thread.
    void open(int part) const;

    CommandData* _parts[3] = {};
    int _partCount = 0;
    int _frame = 0;
    bool _first = true;
};

inline void AddHold(CommandData& data) { AddHold(static_cast<Pooled&>(data.Whole())); }
inline void DropHold(CommandData& data) { DropHold(static_cast<Pooled&>(data.Whole())); }

/// A type of command: class FPMoveCommand : public CommandOf<FPMoveCommand, 2, FPMoveCommandInput, …>.
template <class C, int Number, class InputPart, class ResultPart, class LocalResultPart>
class CommandOf : public Command
{
public:
    static constexpr int TypeId = Number;
    using InputType = InputPart;
    using ResultType = ResultPart;
    using LocalResultType = LocalResultPart;

    /// Returns the input of a new command. Fill it in, and queue it on the entity.
    static Hold<InputPart> Create() { return static_cast<C&>(create(Number)).Input; }

private:
    Opens<InputPart> _input{*this};

public:
    /// What the controller asks for.
    InputPart Input;

private:
    Opens<ResultPart> _result{*this};

public:
    /// The outcome. Written by the code that executes the command.
    ResultPart Result;

private:
    Opens<LocalResultPart> _localResult{*this};

public:
    LocalResultPart LocalResult;

protected:
    CommandOf() { adopt(Input), adopt(Result), adopt(LocalResult); }
};

} // namespace tarnwick
