/*
 * Turns the remote settings into two lists of other games that can be shown, one for the popup and
 * one for the badge. CompleteInitialisation subscribes to new settings and to changes of DLC
 * files; both lead to ReloadCrossPromos, which loads the definitions, picks the sequences from
 * them and raises OnCrossPromosLoaded. A promo object lives on over a reload while its definition
 * and path stay the same. Whose turn it is on the badge stands in a data store on the device.
 */
#include "services/cross_promotion/cross_promo_service.h"

#include <algorithm>

#include <boost/algorithm/string/predicate.hpp>

#include "core/utils/list_utils.h"
#include "core/utils/log_utils.h"
#include "core/utils/startup_work.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/scene.h"

namespace Velmora {

namespace {

// Whose turn it is among those that are shown one at a time.
class CrossPromoDataStore : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.Core.CrossPromoService.DataStores.CrossPromoDataStore";

    const std::string& CurrentPromoId() const { return m_currentPromoId; }
    void SetCurrentPromoId(std::string id) { SetField(m_currentPromoId, std::move(id), "CurrentPromoId"); }

private:
    std::string m_currentPromoId;
    DESCRIBE(CrossPromoDataStore, (), m_currentPromoId)
};

void Shuffle(std::vector<CrossPromoService::Promo>& promos) {
    RandomNumberProvider random;
    ListUtils::Shuffle(promos, random);
}

void BindCrossPromotion(engine::Container& container) {
    container.Single<CrossPromoService>();
    container.Get<StartupWork>().CallAt("CrossPromo",
                                        [&container] { container.Get<CrossPromoService>().CompleteInitialisation(); });
}
REGISTER_INSTALLER(Project, BindCrossPromotion);

}  // namespace

const engine::SpriteRef& CrossPromo::GetPicture() const {
    // Kept after the first success. A failed read leaves it empty, so the next call tries again.
    if (m_picture) return m_picture;
    if (ContentPath.empty()) return m_picture = engine::PictureLibrary::Find(Picture);
    const auto bytes = engine::Files::Read(ContentPath / "Picture.png");
    if (bytes) m_picture = engine::Sprite::FromTexture(engine::Texture::FromBytes(*bytes, Id));
    else LogUtils::ErrorLog("Could not find cross promo picture for " + TargetGameId);
    return m_picture;
}

void CrossPromoService::CompleteInitialisation() {
    // The registered store shows that this has run before. A second call then only reloads, and
    // the handlers aren't added twice.
    if (!m_stores.Exists<CrossPromoDataStore>()) {
        m_stores.RegisterDeviceStorage<CrossPromoDataStore>();
        m_settings.OnRemoteSettingsUpdated.Add(this, &CrossPromoService::ReloadCrossPromos);
        m_dlcService.OnDLCFileStateChange.Add(this, [this](const DLCFile& file) {
            const auto offered = m_dlcService.GetDLCFiles(ManifestType::OTAContent);
            // Compared by address: only a file in the list of OTA content causes a reload, not
            // every DLC file that changes its state.
            if (std::ranges::any_of(offered, [&](const auto& one) { return one.get() == &file; })) ReloadCrossPromos();
        });
    }
    ReloadCrossPromos();
}

void CrossPromoService::ReloadCrossPromos() {
    const auto settings = m_settings.TryGetDataModelCopy<CrossPromoSettingsDataModel>();
    // Without settings the former lists stay and no event is raised.
    if (!settings) return;
    std::vector<Promo> available;
    for (const CrossPromoDefinition& definition : settings->CrossPromoLibrary) {
        if (Promo promo = Load(definition)) available.push_back(std::move(promo));
    }
    // Replaced only now, because Load searches the old list for promos to keep. Choose searches
    // the new one, so it must come after.
    m_available = std::move(available);
    m_popupSequence = Choose(settings->PopupSequence);
    m_isPopupRandomised = settings->PopupSequence.IsRandomised;
    m_badgeSequence = Choose(settings->BadgeCycleSequence);
    // The badge order is shuffled once for each reload, since GetNextCrossPromo needs a fixed
    // order to step through. The popup order is shuffled anew at each request.
    if (settings->BadgeCycleSequence.IsRandomised) Shuffle(m_badgeSequence);
    OnCrossPromosLoaded.Raise();
}

CrossPromoService::Promo CrossPromoService::Load(const CrossPromoDefinition& definition) {
    engine::Path contentPath;
    if (!definition.OtaContentFileName.empty()) {
        const auto files = m_dlcService.GetDLCFiles(ManifestType::OTAContent);
        const auto file = std::ranges::find_if(files, [&](const auto& one) {
            return boost::algorithm::iequals(one->FileName(), definition.OtaContentFileName);
        });
        if (file == files.end()) {
            // Before the list has come, nothing is amiss; and once is enough.
            if (!files.empty() && m_missing.insert(definition.OtaContentFileName).second)
                LogUtils::WarningLog(fmt::format("The other game {} can't be shown: nobody offers its file {}",
                                                 definition.Id, definition.OtaContentFileName));
            return nullptr;
        }
        // Comes back here when it is there.
        if ((*file)->State() == DLCFile::FSMState::ReadyToDownload)
            m_dlcService.SetDLCFileDownloadPriority((*file)->Id(), 1);
        // A file in any other state gives null, and ReloadCrossPromos leaves the promo out until a
        // change of state brings it round again.
        if ((*file)->State() != DLCFile::FSMState::Installed) return nullptr;
        contentPath = (*file)->InstallationFilePath();
    }
    // Its picture needn't be read again.
    for (const Promo& known : m_available) {
        // The path counts too: a file installed elsewhere gets a new object, which reads its
        // picture anew.
        if (static_cast<const CrossPromoDefinition&>(*known) == definition && known->ContentPath == contentPath)
            return known;
    }
    return std::make_shared<const CrossPromo>(definition, contentPath);
}

std::vector<CrossPromoService::Promo> CrossPromoService::Choose(const CrossPromoSequenceData& sequence) const {
    std::vector<Promo> chosen;
    for (const std::string& id : sequence.IdSequence) {
        const auto promo = std::ranges::find(m_available, id, [](const Promo& one) { return one->Id; });
        // Ids that couldn't be loaded are passed over and repeated ones count once: with A and C
        // available, the sequence A, B, C, A gives A, C.
        if (promo != m_available.end() && !std::ranges::count(chosen, *promo)) chosen.push_back(*promo);
    }
    return chosen;
}

std::vector<CrossPromoService::Promo> CrossPromoService::GetCrossPromoSequence() const {
    std::vector<Promo> promos = m_popupSequence;
    // Shuffles the copy, so two calls may differ while the stored sequence keeps the order of the
    // settings.
    if (m_isPopupRandomised) Shuffle(promos);
    return promos;
}

CrossPromoService::Promo CrossPromoService::GetNextCrossPromo(bool peek) {
    if (m_badgeSequence.empty()) return nullptr;
    auto& store = m_stores.Get<CrossPromoDataStore>();
    auto current = std::ranges::find(m_badgeSequence, store.CurrentPromoId(), [](const Promo& one) { return one->Id; });
    // The stored id may be unset, or its game may have gone with a reload; then the round begins
    // at the first one.
    if (current == m_badgeSequence.end()) current = m_badgeSequence.begin();
    const Promo promo = *current;
    if (peek) return promo;
    // Stores whose turn is next, not who was shown: in A, B, C with B stored, B is returned and C
    // is stored; after C comes A.
    if (++current == m_badgeSequence.end()) current = m_badgeSequence.begin();
    store.SetCurrentPromoId((*current)->Id);
    m_stores.Commit<CrossPromoDataStore>();
    return promo;
}

}  // namespace Velmora
