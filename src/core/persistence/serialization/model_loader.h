#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/utils/log_utils.h"
#include "engine/base/json_mapping.h"
#include "engine/base/task.h"

namespace Velmora {

// Loads one large content model, such as the story world, once: ahead of time on a worker, or at once when it is needed
// before that is done. Main thread only.
template <class Model>
class ModelLoader : public engine::Tracked {
public:
    // Gives the text at a path, or none.
    using ReadText = std::function<std::optional<std::string>(const std::string& path)>;

    ModelLoader(std::string path, ReadText readText) : m_path(std::move(path)), m_readText(std::move(readText)) {}

    bool IsLoaded() const { return m_model != nullptr; }
    // None until it is loaded.
    const Model* LoadedModel() const { return m_model.get(); }
    bool IsLoadInProgress() const { return m_isLoading; }

    // None, with an entry in the log, when there is no such content or it is no JSON. What doesn't fit in it is named
    // in the log, and the rest stands.
    std::shared_ptr<const Model> TryLoadOrGetModel() {
        if (!m_model) m_model = Parse(m_path, m_readText(m_path));
        return m_model;
    }
    void LoadNonBlocking() {
        if (!IsLoaded() && !m_isLoading) LoadOnWorker().Forget();
    }
    // Lets go of the model; those who use it keep it.
    void Shutdown() { m_model = nullptr; }

private:
    static std::shared_ptr<const Model> Parse(const std::string& path, const std::optional<std::string>& text) {
        try {
            if (text) {
                auto model = std::make_shared<Model>();
                engine::JsonReader reader(path);
                reader.RefuseUnknownMembers().Read(*model, engine::ParseJson(*text, path)).LogProblems();
                return model;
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
        // Only the game's thread may ask for content; reading takes little beside what comes after.
        const auto loading = engine::OnWorker([path = m_path, text = m_readText(m_path)] { return Parse(path, text); });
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
