/*
 * Feeds the page of texts, meters and counters with sample data. OnStart sets the timer, the
 * speech, the first progress value and the item views, and starts a coroutine that provides an
 * item manager if there is none. Fill() merely chooses a target, towards which Update() moves the
 * meter frame by frame. The remaining methods answer presses: they ask for a name, pay out coins,
 * or switch the skin and the top menu.
 */
#include "ui/test_scene/texts_and_meters_page.h"

#include "engine/base/resources.h"
#include "engine/scene/scene.h"
#include "ui/items/boosts_icon_set.h"
#include "ui/text/localisation_utils.h"
#include "ui/text/text_input_popup.h"
#include "ui/text/text_input_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(TextsAndMetersPage);

void TextsAndMetersPage::OnStart() {
    using namespace std::chrono_literals;
    if (m_timer) m_timer->Setup(DateTime::UtcNow() + 26h + 5min, "I[EVENT_OVER]", "I[ENDS_IN]");
    // The speech is put together from finished strings, so it has to be built again for each
    // language.
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &TextsAndMetersPage::SayAgain);
    SayAgain();
    Fill();
    ShowItems();
    FillPurse().Forget();
}

// The scene begins without a player's goods; these are never those of a real one.
engine::Task<> TextsAndMetersPage::FillPurse() {
    // The page may be destroyed during the wait; this reference tells so afterwards.
    const engine::Ref<TextsAndMetersPage> self = this;
    if (!m_itemManagerProvider->ItemManager()) {
        const auto items = std::make_shared<ItemManager>("UITestScene");
        const engine::Task<> loading = items->ReloadData();
        co_await loading;
        if (!self) co_return;
        m_itemManagerProvider->SetItemManager(items);
    }
    // Comes after the loading, so that the menu shows all its items with an item manager in place.
    m_topMenuController->GetTopMenu().SetItemsState(TopMenuItems::All);
}

void TextsAndMetersPage::ShowItems() {
    if (!m_items) return;
    if (auto* view = ItemInformationView::Create(ItemInformationView::ViewType::Default, m_items))
        view->Setup(12500, "Coin");
    if (auto* view = ItemInformationView::Create(ItemInformationView::ViewType::Compact, m_items))
        view->Setup(900, "Coin");
    const auto boosts = engine::Resources::Record<BoostsIconSet>(BoostsIconSet::k_path);
    // Pointers spare copying the two maps; the active icons come first, then the disabled ones.
    for (const auto* icons : {&boosts->ActiveIcons, &boosts->DisabledIcons}) {
        for (const auto& [id, sprite] : *icons) {
            engine::Object& icon = engine::Object::Create(id, m_items);
            icon.SetSize({60, 60});
            icon.Add<engine::Image>().SetSprite(sprite);
        }
    }
}

void TextsAndMetersPage::SayAgain() {
    if (!m_speech) return;
    // The links are nested: Teletype spans both texts, while Jitter covers the second one alone.
    m_speech->SetText(fmt::format("<link=\"Teletype\">{} <link=\"Jitter\">{}</link></link>",
                                  LocalisationUtils::GetLocalisedTextFromKey("I[TIP_PEPPER]"),
                                  LocalisationUtils::GetLocalisedTextFromKey("T[WELCOME]")));
    if (auto* animator = m_speech->Get<TextAnimatorController>()) animator->StartAnimating();
}

void TextsAndMetersPage::Skip() {
    // Without a speech label the animator is null too, and the call does nothing.
    if (auto* animator = m_speech ? m_speech->Get<TextAnimatorController>() : nullptr) animator->CompleteAnimations();
}

void TextsAndMetersPage::Fill() {
    // From the initial 0.3 the targets are 0.65, 1, 0, 0.35, 0.7, 1 and then 0 again; the minimum
    // cuts 1.05 down to 1.
    m_progress = m_progress >= 1 ? 0 : std::min(1.0f, m_progress + 0.35f);
    if (m_smoothMeter) m_smoothMeter->SetProgress(m_progress);
    if (m_verdict) m_verdict->SetStringWithAnimation(m_progress >= 1 ? "T[SUCCESS]" : "I[LOADING_3]");
    if (!m_meter) return;
    if (m_progress >= 1) m_meter->Highlight();
    else m_meter->Unhighlight();
}

void TextsAndMetersPage::Update() {
    // The radial meter copies the linear one, so both must exist for either to move.
    if (!m_meter || !m_radialMeter) return;
    const float step = engine::Time::Delta();
    // Moves by at most the frame's time in either direction. With a step of 0.02 and a gap of 0.35
    // it advances 0.02; a gap of 0.01 is closed exactly, so it does not overshoot.
    m_meter->SetProgress(m_meter->Progress() + std::clamp(m_progress - m_meter->Progress(), -step, step));
    m_radialMeter->SetProgress(m_meter->Progress());
}

void TextsAndMetersPage::AskName() {
    const auto letters = engine::Resources::Record<InputValidationData>(InputValidationData::k_assetName);
    m_popups->Enqueue<TextInputPopup>(PopupManager::Nothing(), NameProperty::Cat, letters->SupportedCharactersRange);
}

void TextsAndMetersPage::WinCoins() {
    constexpr int k_won = 250;
    const auto configs = engine::Resources::Record<CurrencyStreamConfigs>(CurrencyStreamConfigs::k_path);
    const CurrencyStreamConfig* coins = configs->Configs.Find("Coin");
    if (!coins) return;
    const std::string type = ItemBankTypes::k_coin;
    PlayerInventory& inventory = m_playerProvider->Player().Inventory();
    // The inventory has the whole sum at once. The counters follow through the callbacks below
    // while the stream plays, and are finally matched with the inventory.
    inventory.AddItemToInventory(type, k_won, false);
    // A copy, since the record is shared and the amount and places belong to this one payout.
    CurrencyStreamConfig config = *coins;
    config.Amount = k_won;
    config.Origin = {m_purse, {}};
    config.Target = {m_topMenuController->GetTopMenu().GetViewIconTransform(type), {}};
    config.TopMenuItem = TopMenuItems::All;
    config.CurrencyStreamContainer = &GetObject();
    // The assignment below destroys the old handler, so its stream is shut down first.
    if (m_stream) m_stream->Shutdown();
    m_stream = std::make_unique<CurrencyStreamHandler>(
        m_topMenuController.Find(), config,
        CurrencyStreamHandler::Callbacks{
            .onAddCurrency = [&inventory, type](int value) { inventory.AddItemToInventoryViews(type, value); },
            .onCurrencyUpdate = [&inventory, type] { inventory.SyncViewsWithInventory(type); }});
    m_audioDispatcher->Play("victory_coins");
    StartRoutine(m_stream->PlayCurrencyStream(true));
}

void TextsAndMetersPage::ChangeSkin() {
    m_hasSkin = !m_hasSkin;
    for (PopupReskinner* reskinner : GetObject().GetAll<PopupReskinner>()) {
        reskinner->SetSkin(m_hasSkin ? PopupReskinningUtils::k_zeveSkin : PopupReskinner::k_defaultSkinID);
    }
}

void TextsAndMetersPage::ChangeMenu() {
    TopMenuView& menu = m_topMenuController->GetTopMenu();
    // Any state other than All counts as reduced, so the next press brings everything back.
    const bool showsAll = menu.CurrentState() == TopMenuItems::All;
    menu.SetItemStateUsingAnimation(showsAll ? TopMenuItems::Coins | TopMenuItems::Settings : TopMenuItems::All,
                                    !showsAll);
}

}  // namespace Velmora::UI
