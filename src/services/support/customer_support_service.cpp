/*
 * Opens the two help popups and delivers letters. A letter is first put together as JSON with what
 * is known of player, build and language. Then it is posted to the address in the settings or,
 * where there is none, written to a file on the device. The caller learns from the Delivery which
 * of these happened, or that it failed.
 */
#include "services/support/customer_support_service.h"

#include <algorithm>

#include "core/popups/popup_manager.h"
#include "core/utils/bind_record.h"
#include "core/utils/build_info.h"
#include "engine/net/web_request.h"
#include "engine/scene/scene.h"
#include "services/support/bad_word_filter.h"
#include "services/support/help_popup.h"
#include "services/support/letter_popup.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

namespace {

void BindSupport(engine::Container& container) {
    BindRecord<SupportSettings>(container, SupportSettings::k_path);
    container.Single<CustomerSupportService>().As<ICustomerSupport>();
    container.Single<BadWordFilter>().As<UI::TextFilterService>();
}
REGISTER_INSTALLER(Project, BindSupport);

}  // namespace

void CustomerSupportService::ShowFAQs(PopupManager& popups) { popups.Push<HelpPopup>(); }
void CustomerSupportService::ShowConversation(PopupManager& popups) { popups.Push<LetterPopup>(); }

// Without an identity the letter is still written, with an empty id. The time is taken here,
// before any sending, so it tells when the player wrote and not when the letter arrived.
engine::JsonValue CustomerSupportService::LetterOf(const std::string& topic, const std::string& text) const {
    return {{"topic", topic},
            {"text", text},
            {"velmora_id", {"sl", m_player ? m_player->Id() : ""}},
            {"version", BuildManager::Data().ApplicationVersion},
            {"language", LocalisationUtils::GetCurrentLocaleCode()},
            {"written_at", DateTime::UtcNow().ToText()}};
}

// Both strings are taken by value, because the coroutine may go on after the caller's own are
// gone.
engine::Task<CustomerSupportService::Delivery> CustomerSupportService::Send(std::string topic, std::string text) const {
    const engine::JsonValue letter = LetterOf(topic, text);
    if (m_settings.address.empty()) {
        std::string name = DateTime::UtcNow().ToText() + ".txt";
        // Windows allows no colon in a file name, and a time such as 12:30:05 would bring two.
        std::ranges::replace(name, ':', '-');
        const bool isKept =
            engine::Files::Write(engine::Folders::Persistent() / "Letters" / name, engine::FormatJson(letter, true));
        co_return isKept ? Delivery::KeptOnDevice : Delivery::Failed;
    }
    const auto sending = engine::Web::Send({.method = "POST",
                                            .url = m_settings.address,
                                            .headers = {{"Content-Type", "application/json"}},
                                            .body = engine::FormatJson(letter)});
    const engine::WebAnswer answer = co_await sending;
    // An answer with an HTTP error counts as failed too, although the server was reached.
    co_return answer.hasNetworkError || answer.hasHttpError ? Delivery::Failed : Delivery::Sent;
}

}  // namespace Velmora
