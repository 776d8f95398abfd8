#include "Classes/Logic/Gifts/GiftTasks.h"

#include <algorithm>

#include "Classes/Data/Goods.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/base/FormatText.h"

using engine::formatText;

PerAccount<GiftTasks> giftTasks{PlayerHub::Clear::GiftTasks};

namespace {
constexpr uint32_t TextKeepsakes = 34749;  // text with a hero and an amount

// Whether this edition of the game has gift bags.
bool IsShowGift() {
    constexpr uint32_t editionWithout = 4071153315;
    return g_GameID != editionWithout;
}

void sendTask(uint16_t message, uint16_t task) {
    auto m = request<MSG_REQUEST_GIFTTASK>(message);
    m.task = task;
    sendOnce(m);
}

// Shows the keepsakes of heroes that were in a gift bag.
void RespGiftTaskHeroManualReward(const MSG_RESP_GIFTHEROREWARD& m) {
    for (const ItemInfo& chips : Message::entries(m.heroes, m.count))
        if (const T_HeroInfo* hero = heroTables().GetHeroInfo(chips.id))
            say(formatText(GetTextInfo(TextKeepsakes), GetTextInfo(hero->NameID), chips.count));
}

// Locked while the answer to a request for the list is awaited.
RequestLock& listRequest() {
    static RequestLock lock;
    return lock;
}

// The state of the icon in the town.
CityIcon iconState() {
    return {.shown = giftTasks->isOn(), .picture = formatText("icon/GiftEntrance/%d.png", giftTasks->icon())};
}

}  // namespace

void RequestBuyGift(uint16_t task) { sendTask(1934, task); }
void RequestGainGiftTaskReward(uint16_t task) { sendTask(1936, task); }

// --- The list of offers

const GiftTasks::Page* GiftTasks::GetGiftTaskComment(uint8_t mark) const {
    const auto page = std::ranges::find(m_pages, mark, &Page::mark);
    return page == m_pages.end() ? nullptr : &*page;
}

const GiftOffer* GiftTasks::GetSubConmmentByTaskId(uint16_t task) const {
    for (const Page& page : m_pages)
        for (const GiftOffer& offer : page.offers)
            if (offer.task == task) return &offer;
    return nullptr;
}

const GiftTask* GiftTasks::GetGiftTask(uint16_t id) const {
    const auto task = m_tasks.find(id);
    return task == m_tasks.end() ? nullptr : &task->second;
}

std::string GiftTasks::GetGiftTaskDetailComment(uint8_t mark) const {
    const auto detail = m_details.find(mark);
    return detail == m_details.end() ? "" : detail->second;
}

const MSG_RESP_GIFTTASK_EXTENDURLINFO* GiftTasks::GetGiftTaskExtendUrlInfo(uint8_t mark) const {
    const auto picture = m_pictures.find(mark);
    return picture == m_pictures.end() ? nullptr : &picture->second;
}

const GiftTask* GiftTasks::GetContinuityCurGiftTask(uint8_t mark) const {
    const Page* page = GetGiftTaskComment(mark);
    const GiftTask* last = nullptr;
    if (!page) return nullptr;
    for (const GiftOffer& offer : page->offers) {
        const GiftTask* task = GetGiftTask(offer.task);
        if (!task) continue;
        if (!task->taken) return task;
        last = task;
    }
    return last;
}

void GiftTasks::DoRequestGiftTaskInfo() {
    if (!IsShowGift() || (m_requested && m_complete)) return;
    // While an answer is awaited, the list is requested again only if it has changed since.
    if (!listRequest().take() && m_requested) return;
    m_pages.clear();
    m_tasks.clear();
    m_complete = false;
    m_requested = send(request(1938, int32_t(g_GameID)));
}

// --- Changes of the list

void GiftTasks::OnVerifyPurchaseBack(int product) {
    const auto sold = m_tasksByProduct.find(uint32_t(product));
    if (sold == m_tasksByProduct.end()) return;
    const auto task = m_tasks.find(sold->second);
    if (task == m_tasks.end() || task->second.taken) return;
    task->second.taken = 1;
    if (const auto mark = m_marks.find(task->first); mark != m_marks.end()) changed({mark->second});
}

// Defined here, since the files of `Player` don't know the gifts.
void Player::DoVerifyPurchaseBack() {
    if (const int product = std::exchange(m_verifiedPurchase, 0); product > 0)
        giftTasks->OnVerifyPurchaseBack(product);
}

bool GiftTasks::_refreshMarkStatus(const std::set<uint8_t>& marks) {
    bool hasRemoved = false;
    for (uint8_t mark : marks) {
        const Page* page = GetGiftTaskComment(mark);
        const GiftKind kind = giftKind(mark);
        if (!page || (kind != GiftPack && kind != GiftWeekly)) continue;
        const bool isSoldOut = std::ranges::all_of(page->offers, [this](const GiftOffer& offer) {
            const GiftTask* task = GetGiftTask(offer.task);
            return !task || task->taken;
        });
        if (!isSoldOut) continue;
        _removeMark(mark);
        hasRemoved = true;
    }
    return hasRemoved;
}

void GiftTasks::_removeMark(uint8_t mark) {
    std::erase_if(m_pages, [mark](const Page& page) { return page.mark == mark; });
    std::erase_if(m_marks, [mark](const auto& entry) { return entry.second == mark; });
    // Only a complete list shows that nothing is left.
    if (m_complete && m_pages.empty()) m_on = false;
}

void GiftTasks::changed(const std::set<uint8_t>& marks) {
    if (_refreshMarkStatus(marks)) return pagesChanged();
    for (uint8_t mark : marks) pageChanged(mark);
}

void GiftTasks::update(float seconds) {
    for (Page& page : m_pages) page.left = std::max(page.left - seconds, 0.f);
}

void GiftTasks::Server_RespStatus(const MSG_RESP_GIFTTASKSTATUS& m) {
    using Status = MSG_RESP_GIFTTASKSTATUS;
    if (!IsShowGift()) return;
    switch (Status::Code(m.code)) {
        case Status::Off:
        case Status::On:
            *this = {};  // so that the list is requested anew
            m_on = m.code == Status::On;
            if (m_on) m_icon = m.icon();
            if (Screens::isShown("GiftBagFrame")) Screens::close("GiftBagFrame", false);
            return;
        case Status::Changed: m_requested = false; return;
        case Status::Gone:
            for (uint8_t mark : Message::entries(m.marks, m.count)) _removeMark(mark);
            return pagesChanged();
    }
}

void GiftTasks::Server_RespComment(const MSG_RESP_GIFTTASKCOMMENT& m) {
    for (const GiftPage& page : Message::entries(m.pages, m.count))
        m_pages.push_back({page, float(page.seconds), {}});
}

void GiftTasks::Server_RespSubComment(const MSG_RESP_GIFTTASKSUBCOMMENT& m) {
    for (const GiftOffer& offer : Message::entries(m.offers, m.count)) {
        const auto page = std::ranges::find(m_pages, offer.mark, &Page::mark);
        if (page != m_pages.end()) page->offers.push_back(offer);
        m_marks[offer.task] = offer.mark;
        if (offer.mark == GiftLocked || offer.mark == GiftPack) m_tasksByProduct[offer.value] = offer.task;
    }
}

void GiftTasks::Server_RespInfo(const MSG_RESP_GIFTTASKINFO& m) {
    for (const GiftTask& task : Message::entries(m.tasks, m.count)) m_tasks[task.id] = task;
    if (m.last != 1) return;
    listRequest().release();
    std::set<uint8_t> marks;
    for (Page& page : m_pages) {
        std::ranges::stable_sort(page.offers, {}, &GiftOffer::order);
        marks.insert(page.mark);
    }
    m_complete = true;
    _refreshMarkStatus(marks);
    pagesChanged();
}

void GiftTasks::Server_RespUpdate(const MSG_RESP_UPDATEGIFTTASKINFO& m) {
    std::set<uint8_t> marks;
    for (const GiftTask& task : Message::entries(m.tasks, m.count)) {
        m_tasks[task.id] = task;
        if (const auto mark = m_marks.find(task.id); mark != m_marks.end()) marks.insert(mark->second);
    }
    changed(marks);
}

void GiftTasks::Server_RespDetailComment(const MSG_RESP_GIFTTASKDETAILCOMMENT& m) {
    m_details[m.mark] = text(m.text);
}

void GiftTasks::Server_RespExtendUrlInfo(const MSG_RESP_GIFTTASK_EXTENDURLINFO& m) {
    m_pictures[uint8_t(m.mark)] = m;
}

void InstallGiftTasks() {
    Messages::on(*giftTasks, &GiftTasks::Server_RespStatus);
    Messages::on(*giftTasks, &GiftTasks::Server_RespComment);
    Messages::on(*giftTasks, &GiftTasks::Server_RespSubComment);
    Messages::on(*giftTasks, &GiftTasks::Server_RespInfo);
    Messages::on(*giftTasks, &GiftTasks::Server_RespUpdate);
    Messages::on(*giftTasks, &GiftTasks::Server_RespDetailComment);
    Messages::on(*giftTasks, &GiftTasks::Server_RespExtendUrlInfo);
    // These messages only confirm a request.
    for (uint16_t id : {1913, 1935, 1937}) Messages::on(id, [] {});
    Messages::on<MSG_RESP_GIFTHEROREWARD>(RespGiftTaskHeroManualReward);

    PlayerHub::on(PlayerHub::Tick::GiftTasks, [](float seconds) { giftTasks->update(seconds); });
    PaidActions::on(PayGiftBag, [](uint16_t task) { RequestBuyGift(task); });
    City::addIcon({.name = "GiftBagCanvas",
                   .picture = "ui/res/main/parcel.png",
                   .open = [] { Screens::show("GiftBagFrame"); },
                   .state = iconState,
                   .glints = {95, 96}});
}
