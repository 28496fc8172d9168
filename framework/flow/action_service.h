#pragma once

#include <any>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/base_service.h"
#include "framework/core/enum_names.h"
#include "framework/core/result.h"

namespace vantrel {

class BaseView;

/// What kind of data an action wants.
enum class ArgumentTypes { None = 0, Int = 1, Float = 2, Bool = 3, String = 4, Object = 5 };

template <class T>
constexpr ArgumentTypes ArgumentTypeOf() {
    if constexpr (std::is_same_v<T, bool>) return ArgumentTypes::Bool;
    if constexpr (std::is_integral_v<T>) return ArgumentTypes::Int;
    if constexpr (std::is_floating_point_v<T>) return ArgumentTypes::Float;
    if constexpr (std::is_same_v<T, std::string>) return ArgumentTypes::String;
    return ArgumentTypes::Object;
}

/// What an action is run with.
struct ActionData {
    std::any Data;
    BaseView* View = nullptr;  ///< that asked for it
};

/// The names of all actions that this program can run, for whoever checks the views that ask for them.
std::vector<std::string_view>& ActionNames();

/// Lets buttons and views ask for something without knowing who does it: a handler is bound to a member of an
/// enumeration, and run by the same member. Several enumerations share the service, so neither ids nor names
/// may overlap.
class ActionService : public BaseService {
public:
    using Handler = std::function<void(const ActionData&, Done)>;

    /// Binds a handler to an action. An id of 0, and an id or a name that is taken, are refused.
    template <class TEnum>
    void BindAction(TEnum id, std::function<void(Done)> action) {
        BindAction(id, [action](BaseView*, Done done) { action(std::move(done)); });
    }
    /// Binds a handler that does something with the view that asks.
    template <class TEnum>
    void BindAction(TEnum id, std::function<void(BaseView*, Done)> action) {
        (void)_isKnown<TEnum>;
        Bind(static_cast<int>(id), std::string(EnumName(id)), ArgumentTypes::None,
             [action](const ActionData& data, Done done) { action(data.View, std::move(done)); });
    }
    /// Binds a handler that gets data of type T; anything else is a failure, and the handler is not called.
    template <class TEnum, class T>
    void BindAction(TEnum id, std::function<void(const T&, Done)> action) {
        BindAction<TEnum, T>(
            id, [action](BaseView*, const T& value, Done done) { action(value, std::move(done)); });
    }
    template <class TEnum, class T>
    void BindAction(TEnum id, std::function<void(BaseView*, const T&, Done)> action) {
        (void)_isKnown<TEnum>;
        const std::string name(EnumName(id));
        Bind(static_cast<int>(id), name, ArgumentTypeOf<T>(),
             [action, name](const ActionData& data, Done done) {
                 if (!data.Data.has_value())
                     return Report(done, Result::Failure("Cannot run action: " + name + " - data is null"));
                 const T* value = std::any_cast<T>(&data.Data);
                 if (!value) return Report(done, CastFailure(name, data.Data, TypeName<T>()));
                 action(data.View, *value, std::move(done));
             });
    }

    template <class TEnum>
    requires std::is_enum_v<TEnum>
    void RunAction(TEnum id, const ActionData& data, Done onComplete) {
        Run(static_cast<int>(id), EnumName(id), data, std::move(onComplete));
    }
    /// Runs the action of a name, for buttons that view files bind.
    void RunAction(std::string_view name, const ActionData& data, Done onComplete);

    /// The kind of data that an action wants. None for one that nobody has bound.
    template <class TEnum>
    ArgumentTypes GetActionType(TEnum id) const {
        const Action* action = Find(EnumName(id));
        return action ? action->type : ArgumentTypes::None;
    }
    /// The name of an action that somebody outside the code writes in any letter case; none when there is no
    /// such one.
    std::string FindAction(std::string_view name) const;
    /// Turns a text into the data that the action wants. False when it can't be that.
    bool TryParse(std::string_view action, const std::string& text, std::any& data) const;

private:
    struct Action {
        std::string name;
        ArgumentTypes type;
        Handler handler;
    };

    template <class TEnum>
    static inline const bool _isKnown = [] {
        for (const EnumInfo::Name& action : static_cast<const EnumInfo&>(TypeOf<TEnum>()).names) {
            if (action.value != 0) ActionNames().push_back(action.name);
        }
        return true;
    }();
    static Result CastFailure(const std::string& action, const std::any& data, std::string_view type);
    void Bind(int id, std::string name, ArgumentTypes type, Handler handler);
    const Action* Find(std::string_view name) const;
    void Run(int id, std::string_view name, const ActionData& data, Done onComplete);
    static void Run(const Action& action, const ActionData& data, const Done& onComplete);

    std::map<int, Action> _actionsIDMapping;
};

}  // namespace vantrel
