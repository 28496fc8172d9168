#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

class Preferences;

/// A developer or tester, with the machine on which they read logs.
struct BackOfficeUser {
    int Id = 0;
    std::string Name, Email;
    int Port = 9000;
    std::string IPAddress = "127.0.0.1";
};
BOOST_DESCRIBE_STRUCT(BackOfficeUser, (), (Id, Name, Email, Port, IPAddress))

struct BackOfficeUsersServiceConfig : BaseCommonServiceConfig {
    std::vector<BackOfficeUser> BOUsersList;
};
BOOST_DESCRIBE_STRUCT(BackOfficeUsersServiceConfig, (BaseCommonServiceConfig), (BOUsersList))

/// Who works on the game, and which of them are chosen on this device. The choice stays.
class BackOfficeUsersService : public ConfiguredService<BackOfficeUsersServiceConfig> {
public:
    explicit BackOfficeUsersService(Preferences& preferences) : _preferences(preferences) {}

    Event<const BackOfficeUser&> OnUserSelected;  ///< also for one who was chosen already

    /// Gives all users, at once.
    void Fetch(const std::function<void(const ResultOf<std::vector<BackOfficeUser>>&)>& onFetched) const;
    std::vector<int> GetSelectedUsersIds() const;
    /// The user with this id, none when there is none. Of two with the same id the later one counts.
    const BackOfficeUser* GetUserById(int id) const;
    void SelectUser(int id);
    void UnSelectUser(int id);

private:
    void Store(std::vector<int> ids);

    Preferences& _preferences;
};

}  // namespace vantrel
