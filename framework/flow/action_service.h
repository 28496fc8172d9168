#pragma once

#include <any>
#include <functional>
#include <map>
#include <string>

#include "framework/core/base_service.h"
#include "framework/core/enum_names.h"
#include "framework/core/result.h"

namespace vantrel {

class IView;

/// What an action is run with.
struct ActionData {
    std::any Data;
    IView* View = nullptr;  ///< that asked for it
};

/// Lets buttons and views ask for something without knowing who does it: a handler is bound to a member of an
/// enumeration, and run by the same member. Several enumerations share the service, so neither ids nor names
/// may overlap.
class ActionService : public BaseService {
public:
    using Handler = std::function<void(const ActionData&, Done)>;

    /// An id of 0, and an id or a name that is taken, are refused.
    template <class TEnum>
    void BindAction(TEnum id, std::function<void(Done)> action) {
        Bind(static_cast<int>(id), std::string(EnumName(id)),
             [action](const ActionData&, Done done) { action(std::move(done)); });
    }
    /// With data of type T; anything else is a failure, and the handler is not called.
    template <class TEnum, class T>
    void BindAction(TEnum id, std::function<void(const T&, Done)> action) {
        const std::string name(EnumName(id));
        Bind(static_cast<int>(id), name, [action, name](const ActionData& data, Done done) {
            if (!data.Data.has_value())
                return Report(done, Result::Failure("Cannot run action: " + name + " - data is null"));
            const T* value = std::any_cast<T>(&data.Data);
            if (!value)
                return Report(done,
                              Result::Failure("Cannot run action: " + name +
                                              " - failed to cast data to: " + std::string(TypeName<T>())));
            action(*value, std::move(done));
        });
    }

    template <class TEnum>
    requires std::is_enum_v<TEnum>
    void RunAction(TEnum id, const ActionData& data, Done onComplete) {
        Run(static_cast<int>(id), EnumName(id), data, std::move(onComplete));
    }
    /// For buttons that view files bind.
    void RunAction(std::string_view name, const ActionData& data, Done onComplete);

private:
    struct Action {
        std::string name;
        Handler handler;
    };

    void Bind(int id, std::string name, Handler handler);
    void Run(int id, std::string_view name, const ActionData& data, Done onComplete);
    static void Run(const Action& action, const ActionData& data, const Done& onComplete);

    std::map<int, Action> _actions;
};

}  // namespace vantrel
