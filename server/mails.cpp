// The mailbox. A player finds two letters in it from the first day on.
#include "server/mails.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <utility>

#include "rules/formulas/Mails.h"
#include "server/lists.h"
#include "server/mails_save.pb.h"
#include "server/props.h"
#include "server/rewards.h"
#include "server/world.h"

namespace {

void welcome(Visit& visit, const happened::PlayerCreated&) {
    sendMail(visit, {"꼬리마을에 온 걸 환영해요!",
                     "사장님, 개업을 축하해요.\n작은 선물을 넣어 두었으니 식당을 꾸밀 때 보태 쓰세요.",
                     {reward(RW_PROP, PROP_GOLD_ID, 5000), reward(RW_PROP, PROP_BLUE_DIAMOND_ID, 50)}});
    sendMail(visit,
             {"우편함은 이렇게 써요",
              "다 읽은 편지는 아래 단추로 한 번에 지울 수 있어요. 선물이 든 편지는 30일, 나머지는 7일 동안 보관해요."});
}

// Removes expired letters, but never while the player is in the game: he still sees them, and may want to delete them.
// Letters with unclaimed gifts go only if there are more than `room` of them, as the server's clock may be wrong.
void dropOldMails(Visit& visit, const happened::LoggedIn& = {}) {
    constexpr int room = 100;
    const auto isGift = [](const wire::MailInfo& mail) {
        return mails::isToClaim(mail.status(), mail.rewards_size() > 0);
    };
    auto& mails = *visit.saved<save::Mailbox>().mutable_mails();
    auto tooMany = std::ranges::count_if(mails, isGift) - room;
    eraseIf(mails, [&, now = visit.game.now()](const wire::MailInfo& mail) {
        return mails::endOf(mail.time(), mail.rewards_size() > 0) <= now && (!isGift(mail) || tooMany-- > 0);
    });
}

// Letters with something to claim come first, then all others, with the newest first in both groups.
wire::SMailList mailList(Visit& visit, const wire::CMailList& = {}) {
    const auto& mails = visit.saved<save::Mailbox>().mails();
    wire::SMailList reply;
    auto& list = *reply.mutable_mail_list();
    list.Add(mails.rbegin(), mails.rend());
    std::ranges::stable_sort(list, std::greater(), [](const wire::MailInfo& mail) {
        return std::pair(mails::isToClaim(mail.status(), mail.rewards_size() > 0), mail.time());
    });
    return reply;
}

wire::SReadMail readMail(Visit& visit, const wire::CReadMail& request) {
    auto& mails = *visit.saved<save::Mailbox>().mutable_mails();
    const auto mail = std::ranges::find(mails, request.mail_id(), &wire::MailInfo::mail_id);
    if (mail == mails.end()) throw Refused{wire::NOT_FOUND};
    if (mail->status() == mails::unread) mail->set_status(mails::read);
    wire::SReadMail reply;
    reply.set_mail_id(mail->mail_id());
    reply.set_context(mail->context());
    *reply.mutable_rewards() = mail->rewards();
    return reply;
}

bool hasRoomForAny(const Visit& visit, const wire::MailInfo& mail) {
    return std::ranges::any_of(mail.rewards(), [&visit](const auto& gift) {
        return gift.reward_type() != RW_PROP || gift.number() <= 0 || roomFor(visit, gift.item_id()) > 0;
    });
}

// Claims the rewards of letters. Skips letters that were claimed before, so that no reward is paid twice.
wire::SGetMailReward getMailReward(Visit& visit, const wire::CGetMailReward& request) {
    wire::SGetMailReward reply;
    auto refusal = wire::ALREADY_DONE;
    auto& mails = *visit.saved<save::Mailbox>().mutable_mails();
    for (int index = 0, count = mails.size(); index < count; ++index) {  // not the letters added for what doesn't fit
        if (std::ranges::count(request.mail_ids(), mails[index].mail_id()) == 0) continue;
        if (!mails::isToClaim(mails[index].status(), mails[index].rewards_size() > 0)) continue;
        if (!hasRoomForAny(visit, mails[index])) {
            refusal = wire::PURSE_FULL;
            continue;
        }
        mails[index].set_status(mails::claimed);  // first, so that what doesn't fit goes into another letter
        for (const auto& gift : mails[index].rewards()) grant(visit, gift);
        reply.add_mail_ids(mails[index].mail_id());
    }
    if (reply.mail_ids().empty()) throw Refused{refusal};
    return reply;
}

wire::SDelMails delMails(Visit& visit, const wire::CDelMails& request) {
    wire::SDelMails reply;
    auto& mails = *visit.saved<save::Mailbox>().mutable_mails();
    eraseIf(mails, [&](const wire::MailInfo& mail) {
        const bool done = mails::isDone(mail.status(), mail.rewards_size() > 0);
        const bool named = std::ranges::count(request.mail_ids(), mail.mail_id()) > 0;
        if (done && named) reply.add_mail_ids(mail.mail_id());
        return done && named;
    });
    return reply;
}

// The game's new day begins a little before midnight (World::early). Letters that it brings are dated midnight, so that
// they show the date of the new day.
std::int64_t timeOfLetters(const World& game) {
    const std::int64_t midnight = std::int64_t{game.today()} * secondsADay - game.settings.zone * secondsAnHour;
    return std::max(game.now(), midnight);
}

const Domain domain("mails", [](Duties& duties) {
    duties.answer(mailList);
    duties.answer(readMail);
    duties.answer(getMailReward);
    duties.answer(delMails);
    duties.hear(welcome);
    duties.hear(dropOldMails);
});

}  // namespace

void sendMail(Visit& visit, const Letter& letter) {
    if (!visit.session) dropOldMails(visit);
    auto& mailbox = visit.saved<save::Mailbox>();
    mailbox.set_last_mail_id(mailbox.last_mail_id() + 1);
    wire::SNewMail arrival;
    auto& mail = *arrival.mutable_mail_info();
    mail.set_mail_id(mailbox.last_mail_id());
    mail.set_title(visit.game.say(letter.title));
    mail.set_sender(visit.game.say(letter.sender));
    mail.set_time(timeOfLetters(visit.game));
    mail.set_status(mails::unread);
    mail.set_context(visit.game.say(letter.text));
    mail.mutable_rewards()->Add(letter.rewards.begin(), letter.rewards.end());
    *mailbox.add_mails() = mail;
    visit.push(arrival);
}

void sendPrizes(Visit& visit, const Letter& letter) {
    constexpr std::ptrdiff_t mostInALetter = 5;
    std::vector<wire::RewardItemData> prizes;
    for (const auto& prize : letter.rewards) {
        const auto same = std::ranges::find_if(prizes, [&](const auto& other) {
            return other.reward_type() == prize.reward_type() && other.item_id() == prize.item_id() &&
                   other.number() > 0;
        });
        if (same == prizes.end() || prize.number() < 0)
            prizes.push_back(prize);
        else
            same->set_number(same->number() + prize.number());
    }
    for (auto first = prizes.begin(); first != prizes.end();) {
        const auto last = first + std::min(mostInALetter, prizes.end() - first);
        sendMail(visit, {letter.title, letter.text, {std::exchange(first, last), last}});
    }
}

void keepInMail(Visit& visit, const wire::RewardItemData& rest) {
    auto& mailbox = visit.saved<save::Mailbox>();
    auto& mails = *mailbox.mutable_mails();
    const auto mail = std::ranges::find(mails, mailbox.overflow_mail_id(), &wire::MailInfo::mail_id);
    if (mail == mails.end() || mail->status() == mails::claimed) {
        sendMail(visit, {"지갑에 다 안 들어갔어요",
                         "지갑이 꽉 차서 남은 것을 이 편지에 넣어 두었어요. 자리가 생기면 받아 가세요.",
                         {rest}});
        return mailbox.set_overflow_mail_id(mailbox.last_mail_id());
    }
    auto& gifts = *mail->mutable_rewards();
    const auto same = std::ranges::find_if(gifts, [&](const auto& gift) {
        return gift.item_id() == rest.item_id() && gift.number() <= std::numeric_limits<int>::max() - rest.number();
    });
    if (same == gifts.end())
        *gifts.Add() = rest;
    else
        same->set_number(same->number() + rest.number());
    mail->set_time(timeOfLetters(visit.game));
    visit.push(mailList(visit));
}
