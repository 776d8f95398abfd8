// The events of the current season: their list, and what the server has sent about each game (its record).
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Logic/Activity/ActivityNotices.h"
#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ActivityMessages.h"

class Activities {
public:
    // --- Current events
    const MSG_RESP_AC_INFO& info() const { return m_info; }
    void setInfo(const MSG_RESP_AC_INFO& info);
    std::vector<AC_Outline_Info> entries;                       // in the order in which they came
    const AC_Outline_Info* find(int type, int mark) const;      // by `ActivityType` and the event's number
    void SetHitFlag(uint8_t type, uint8_t mark, uint8_t seen);  // `seen` 0: the event's tab has a red dot
    // The event that is selected on the events' page; -1: none. It may have ended since.
    int selectedType = -1, selectedMark = -1;
    const AC_Outline_Info* selected() const { return find(selectedType, selectedMark); }
    bool isSelected(uint8_t type, uint8_t mark) const {
        return selected() && selectedType == type && selectedMark == mark;
    }

    // --- Notices, by the marks of their events
    std::string document;  // web address of the document with the notices
    bool documentIsRead = false;
    std::map<int, ActivityNotice> notices;
    std::map<int, AC_Notice_Detail_Info> details;
    void forgetNotices();

    // --- The currency of the games
    int coins() const { return int(m_info.coins); }
    void setCoins(uint32_t coins) { m_info.coins = coins; }
    // True for free things, even before the balance is known.
    bool canPay(int price) const { return price <= 0 || coins() >= price; }

    // --- The games
    // Stores a game's record. Returns false if its mark belongs to another game: the server may send
    // anything.
    template <class Record>
    bool keep(const Record& record) {
        if (kindOfActivity(record.mark) != Record::kind) return false;
        m_records.insert_or_assign({numberOf<Record>, record.mark}, Message(record));
        return true;
    }
    template <class Record>
    std::optional<Record> get(int mark) const {
        const auto found = m_records.find({numberOf<Record>, uint8_t(mark)});
        if (mark < 0 || found == m_records.end()) return {};
        return found->second.template as<Record>();
    }
    template <class Record, class Change>
    void change(int mark, Change change) {
        if (auto record = get<Record>(mark)) {
            change(*record);
            m_records.insert_or_assign({numberOf<Record>, uint8_t(mark)}, Message(*record));
        }
    }
    // Lists that all games of a kind share: the last answer replaces the one before. Empty until an answer
    // arrives.
    template <KnowsNumber List>
    void keepList(const List& list) {
        m_lists.insert_or_assign(numberOf<List>, Message(list));
    }
    template <KnowsNumber List>
    List list() const {
        const auto found = m_lists.find(numberOf<List>);
        return found == m_lists.end() ? List{} : found->second.template as<List>();
    }

    // The long text of an event. Null until its last part has arrived.
    const std::string* content(int mark) const;
    void addContent(uint8_t mark, std::span<const char> text, uint8_t part);

    // Seconds until a game ends.
    double GetAcTime(int mark) const;
    void SetAcTime(int mark, int64_t seconds) { m_times[mark] = double(seconds); }
    // Seconds until a game's next free draw, free discount or new draws.
    double untilNext(int mark) const { return GetAcTime(-mark); }
    void setNext(int mark, int64_t seconds) { SetAcTime(-mark, seconds); }
    void Update(double seconds);

    // Clears the events and their games. The coins and the lists stay.
    void ClearData();

private:
    struct Content {
        std::string text;
        bool isComplete = false;
    };
    MSG_RESP_AC_INFO m_info{.head = {}, .coins = 0, .user = -1};
    std::map<std::pair<uint16_t, uint8_t>, Message> m_records;
    std::map<uint16_t, Message> m_lists;
    std::map<uint8_t, Content> m_contents;
    std::map<int, double> m_times;  // seconds by mark; for `untilNext`, by -mark
};

extern PerAccount<Activities> activities;
