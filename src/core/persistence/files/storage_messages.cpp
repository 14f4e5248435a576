/*
 * Repeats loading and asking until the file is whole or missing. After BeginAnew the file is given
 * up and loaded once more, so the loop ends through the same check as before.
 */
#include "core/persistence/files/storage_messages.h"

namespace Velmora {

engine::Task<> LoadOrAsk(IStorageMessages* messages, IStorageMessages::File file,
                         std::function<engine::Task<engine::FileState>()> load, std::function<void()> giveUp) {
    for (;;) {
        const auto loading = load();
        const engine::FileState state = co_await loading;
        if (state == engine::FileState::Missing || state == engine::FileState::Whole || !messages) co_return;
        const auto asking = messages->Ask(file, state);
        const IStorageMessages::Answer answer = co_await asking;
        if (answer == IStorageMessages::Answer::BeginAnew) giveUp();
    }
}

}  // namespace Velmora
