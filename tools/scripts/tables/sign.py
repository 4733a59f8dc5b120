#!/usr/bin/env python3
"""Writes the sign-in rewards: st_sign_in for the seven sign-ins of a week, st_sign for the days of a year."""

from tables import write

PROP = 5
DOG_WALK, CAT_NAP = 50021, 50022
FULL_ATTENDANCE, FULL_ATTENDANCE_DAYS = 635, 25

# A week's rewards as (item, number). The two groups differ only on the fifth day.
WEEK = ((1, 100000), (50010, 10), (50015, 10), (50026, 1), (DOG_WALK, 1), (50026, 1), (50003, 1))
# The rewards of the year repeat every seven days, apart from days 14 and 15.
ROUND = ((50006, 1), (CAT_NAP, 5), (DOG_WALK, 5), (1, 99999), (3, 280), (50026, 1), (50002, 1))
SPECIAL = {14: (50023, 10), 15: (50024, 10)}


def reward(day):
    return SPECIAL.get(day) or ROUND[(day - 1 if day < 14 else day - 15) % 7]


write("sign_in", ({"sign_id": group, "day": day, "reward_type": PROP,
                   "reward_id": CAT_NAP if (group, day) == (2, 5) else item, "number": number}
                  for group in (1, 2) for day, (item, number) in enumerate(WEEK, 1)))
# The player claims the reward for full attendance on the day on which he reaches it, so every day from then on has it.
write("sign", ({"sign_id": 1, "day": day, "reward_type": PROP, "reward_id": item, "number": number,
                "full_reward": FULL_ATTENDANCE if day >= FULL_ATTENDANCE_DAYS else 0}
               for day in range(1, 367) for item, number in [reward(day)]))
