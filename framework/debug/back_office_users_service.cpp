#include "framework/debug/back_office_users_service.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/records/json.h"
#include "engine/storage/preferences.h"
#include "framework/core/debugger.h"

namespace vantrel {

namespace {

constexpr std::string_view SelectedUsersKey = "_selectedBOUsers";

struct SelectedUsersHelper {
    std::vector<int> Users;
};
BOOST_DESCRIBE_STRUCT(SelectedUsersHelper, (), (Users))

}  // namespace

void BackOfficeUsersService::Fetch(
    const std::function<void(const ResultOf<std::vector<BackOfficeUser>>&)>& onFetched) const {
    using Users = ResultOf<std::vector<BackOfficeUser>>;
    if (onFetched)
        onFetched(IsInitialized() ? Users(Config().BOUsersList)
                                  : Users::Failure("Fetch debug users is disabled!"));
}

std::vector<int> BackOfficeUsersService::GetSelectedUsersIds() const {
    const std::string text = IsInitialized() ? _preferences.GetText(SelectedUsersKey) : "";
    SelectedUsersHelper selected;
    std::string error;
    if (!text.empty() && !FromJson(text, selected, &error)) {
        Debugger::LogError("Users Player prefs " + text, error);
        return {};
    }
    return selected.Users;
}

const BackOfficeUser* BackOfficeUsersService::GetUserById(int id) const {
    const auto& users = Config().BOUsersList;
    const auto found =
        std::find_if(users.rbegin(), users.rend(), [id](const auto& user) { return user.Id == id; });
    return found == users.rend() ? nullptr : &*found;
}

void BackOfficeUsersService::SelectUser(int id) {
    const BackOfficeUser* user = IsInitialized() ? GetUserById(id) : nullptr;
    if (!user) return;
    std::vector<int> ids = GetSelectedUsersIds();
    if (!Contains(ids, id)) {
        ids.push_back(id);
        Store(std::move(ids));
    }
    OnUserSelected.Raise(*user);
}

void BackOfficeUsersService::UnSelectUser(int id) {
    std::vector<int> ids = GetSelectedUsersIds();
    if (std::erase(ids, id) > 0) Store(std::move(ids));
}

void BackOfficeUsersService::Store(std::vector<int> ids) {
    _preferences.SetText(SelectedUsersKey, ToJson(SelectedUsersHelper{std::move(ids)}));
}

}  // namespace vantrel
