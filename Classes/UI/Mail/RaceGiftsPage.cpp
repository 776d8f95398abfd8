#include "Classes/UI/Mail/RaceGiftsPage.h"

#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Mail/EmailFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int Day = 86'400;  // seconds

enum : uint32_t {
    TextGivesRace = 31340,
    TextNewDayIn = 31341,
    TextAccept = 34180,
    TextRacesTaken = 37046,
    TextEnoughRaces = 37072
};

}  // namespace

void RaceGiftsPage::attach(EmailFrame* frame) {
    m_frame = frame;
    m_tab = frame->get<D_Canvas>("CanvasTab_2");
    m_page = frame->get<D_Canvas>("SocialCanvs.CanvasMain");
    m_gifts = m_page->Find<D_ListBox>("ListBox");
}

void RaceGiftsPage::setText() {
    m_page->SetText("SocialInfoCanvs.AcceptCanvs.TxtLabel", TextRacesTaken);
    m_page->SetText("SocialInfoCanvs.TimeCanvs.TxtLabel", TextNewDayIn);
}

void RaceGiftsPage::open() {
    showCount();
    m_untilNextDay = float(Day - GetMainPlayer()->GetServerTime() % Day);
    update(0);
}

void RaceGiftsPage::update(float seconds) {
    if (m_untilNextDay < seconds) {
        m_untilNextDay += Day;
        racingFriends->newDay();
        rebuild();
    }
    m_untilNextDay -= seconds;
    m_page->SetText("SocialInfoCanvs.TimeCanvs.NumLabel", FormateDateTime(int64_t(m_untilNextDay)));
}

void RaceGiftsPage::showCount() {
    const auto& friends = *racingFriends;
    m_page->SetText("SocialInfoCanvs.AcceptCanvs.NumLabel",
                    formatText("%d/%d", friends.accepted, RacingFriends::MostAccepted));
    m_tab->Show("NumCanvas", !friends.offers.empty());
    m_tab->SetText("NumCanvas.NumLabel", std::to_string(friends.offers.size()));
}

void RaceGiftsPage::rebuild() {
    m_gifts->Build(int(racingFriends->offers.size()));
    auto offer = racingFriends->offers.begin();
    for (int i = 0; i < m_gifts->Count(); ++i, ++offer) {
        auto* item = m_gifts->Data(i)->Find<D_Canvas>("ItemCanvas");
        item->SetText("ContentLabel", TextGivesRace);
        item->SetText("AcceptCanvs.Label", TextAccept);
        onTap(item->Find("AcceptCanvs"), m_frame, [this, id = offer->first] { accept(id); });
        item->Enable("AcceptCanvs", racingFriends->accepted < RacingFriends::MostAccepted);
        fill(item, offer->first);
    }
    showCount();
}

void RaceGiftsPage::fill(D_Canvas* item, int64_t friendId) {
    const auto* person = racingFriends->GetVelmoraFriendInfo(friendId);
    const std::string face = RacingFriends::faceOf(friendId);
    item->SetText("NameLabel", person ? text(person->name) : "");
    item->SetPicture("FaceCanvs.FaceImg", face.empty() ? defaultFace(friendId) : face);
    const bool isMessenger = partnerApp() == PartnerApp::Messenger;
    item->SetPicture("FaceCanvs.FaceTypeImg",
                     isMessenger ? "ui/res/velmora/kx1.png" : "ui/res/velmora/zq1.png");
}

void RaceGiftsPage::showFriend(int64_t friendId) {
    auto offer = racingFriends->offers.begin();
    for (int i = 0; i < m_gifts->Count() && offer != racingFriends->offers.end(); ++i, ++offer)
        if (offer->first == friendId) fill(m_gifts->Data(i)->Find<D_Canvas>("ItemCanvas"), friendId);
}

void RaceGiftsPage::accept(int64_t friendId) {
    if (GetMainPlayer()->racingNum > RacingFriends::MostHeld) return say(TextEnoughRaces);
    const auto* person = racingFriends->GetVelmoraFriendInfo(friendId);
    if (!person) return;
    racingFriends->DoRequestAcceptRacingNum(friendId, person->value);
    rebuild();
}
