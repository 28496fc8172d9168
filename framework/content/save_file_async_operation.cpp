#include "framework/content/save_file_async_operation.h"

#include <future>

#include "engine/storage/files.h"
#include "framework/core/debugger.h"
#include "framework/core/service_resolver.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

void SaveFileAsyncOperation::SaveAsync(std::string bytes, std::filesystem::path filePath,
                                       ServiceResolver& services, Done onComplete,
                                       std::function<bool(const std::filesystem::path&)> isGood) {
    struct Work {
        std::future<bool> isSaved;
        Subscription frames;
    };
    const auto work = std::make_shared<Work>();
    work->isSaved = std::async(std::launch::async, [bytes = std::move(bytes), filePath, isGood] {
        if (!WriteFile(filePath, bytes)) return false;
        if (!isGood || isGood(filePath)) return true;
        std::error_code ignored;
        std::filesystem::remove(filePath, ignored);
        return false;
    });
    work->frames = services.Resolve<MonoService>()->OnUpdate.Add(
        [work, filePath, onComplete = std::move(onComplete)](float) {
            if (work->isSaved.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
            const Subscription ended = std::move(work->frames);
            if (work->isSaved.get()) return Report(onComplete);
            Debugger::LogError("Error caching async file", filePath.filename().string());
            Report(onComplete, Result::Failure("Error caching async file"));
        });
}

}  // namespace vantrel
