#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/bundles/asset_source.h"

namespace vantrel {

/// The one owner of all bundles that are open, and all content in them, by name.
///
/// Where several have a name, it belongs to the first bundle, without which the game can't start; then to
/// what the server has brought; then to the rest of what came with the game. So nobody can replace what the
/// start needs, and whatever newer content lacks is still there.
class Assets : public AssetSource {
public:
    Assets();
    ~Assets() override;

    /// Opens a file that came with the game. False, with a line in the log, when it can't be used; everything
    /// else goes on.
    bool Open(const std::filesystem::path& file);
    /// Opens everything that the packer has made: the file "resources", and the bundles beside it.
    bool OpenPacked(const std::filesystem::path& folder);
    /// Whether a bundle is open, and so can be used although an update may have removed its file.
    bool IsOpen(const std::filesystem::path& file) const { return _bundles.contains(file); }
    /// Opens what the server has brought, in place of what it had brought before. A text that does not make
    /// sense is replaced by the next one of that name. Gives the names of all views that may have changed.
    using MakesSense =
        std::function<bool(const std::string& kind, const std::string& name, const std::string& text)>;
    std::vector<std::string> UseNewer(const std::vector<std::filesystem::path>& files,
                                      const MakesSense& makesSense = {});

    /// Puts a text in the place of whatever all bundles have under that name, for tests with settings of
    /// their own.
    void Replace(const std::string& kind, const std::string& name, std::string text);

    const Sprite* FindSprite(std::string_view name) override;
    const AudioClip* FindSound(std::string_view name) override;
    const std::string* FindData(std::string_view kind, std::string_view name) override;
    /// The data as they came with the game, for code that can't use the newer ones.
    const std::string* FindOwnData(std::string_view kind, std::string_view name);
    std::vector<std::string> Names(std::string_view kind) const override;
    /// Whether there is an asset of this name, of any kind.
    bool Has(std::string_view name) const;

private:
    struct OpenBundle;

    OpenBundle* Find(const std::filesystem::path& file);
    static const std::string* FindIn(const std::vector<OpenBundle*>& bundles, std::string_view kind,
                                     std::string_view name);

    /// The open bundles by their files. Content stays where it is until the game ends, also when something
    /// newer has taken its name.
    std::map<std::filesystem::path, std::unique_ptr<OpenBundle>> _bundles;
    std::vector<OpenBundle*> _own, _newer;
    std::vector<OpenBundle*> _order;  ///< in which they are asked
    std::map<std::pair<std::string, std::string>, std::string> _replaced;
};

}  // namespace vantrel
