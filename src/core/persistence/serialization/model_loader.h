#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/persistence/json/json.h"
#include "core/utils/log_utils.h"
#include "engine/base/task.h"

namespace Velmora {

// Loads one large content model, such as the story world, once: ahead of time on a worker, or at once when it is needed
// before that is done. Main thread only.
template <class Model>
class ModelLoader : public engine::Tracked {
public:
    // Gives the text at a path, or none; called on workers too.
    using ReadText = std::function<std::optional<std::string>(const std::string& path)>;

    ModelLoader(std::string path, ReadText readText) : m_path(std::move(path)), m_readText(std::move(readText)) {}

    bool IsLoaded() const { return m_model != nullptr; }
    bool IsLoadInProgress() const { return m_isLoading; }

    // None, with an entry in the log, when there is no such content or it is broken.
    std::shared_ptr<const Model> TryLoadOrGetModel() {
        if (!m_model) m_model = Load(m_path, m_readText);
        return m_model;
    }
    void LoadNonBlocking() {
        if (!IsLoaded() && !m_isLoading) LoadOnWorker().Forget();
    }
    // Lets go of the model; those who use it keep it.
    void Shutdown() { m_model = nullptr; }

private:
    static std::shared_ptr<const Model> Load(const std::string& path, const ReadText& readText) {
        try {
            if (const auto text = readText(path)) {
                return std::make_shared<const Model>(Json::Deserialize<Model>(*text, path));
            }
            LogUtils::ErrorLog(fmt::format("Unable to Load {}: {} is missing", engine::TypeName<Model>(), path));
        } catch (const engine::DataError& error) {
            LogUtils::ErrorLog(fmt::format("Unable to Load {}: {}", engine::TypeName<Model>(), error.what()));
        }
        return nullptr;
    }

    engine::Task<> LoadOnWorker() {
        m_isLoading = true;
        const engine::Ref<ModelLoader> self(this);
        const auto loading = engine::OnWorker([path = m_path, readText = m_readText] { return Load(path, readText); });
        const auto model = co_await loading;
        if (!self) co_return;
        m_isLoading = false;
        // Somebody may have needed the model sooner.
        if (!m_model) m_model = model;
    }

    std::string m_path;
    ReadText m_readText;
    std::shared_ptr<const Model> m_model;
    bool m_isLoading = false;
};

}  // namespace Velmora
