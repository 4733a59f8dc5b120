#pragma once

#include "app/Language.h"

namespace texts {

struct Login {
    COLUMNS;
    TEXTS(login_info_err, login_server_connect_err, login_fail_title, login_check_fail, server_info_miss, server_full);
    TEXTS(do_not_sync, login_waiting, WaitingHttp_Msg);
    FORMATS(2, do_not_sync_table, do_not_sync_fighting);  // the client's digest, the server's
    TEXTS(inherit_error_info, inherit_error_code, inherit_error_server, inherit_success, inherit_fail, inherit_waiting);
    TEXTS(no_other_account, inherit_no_room, inherit_moved_away, key_not_kept, inherit_no_address, terms_title,
          terms_agree);
    FORMATS(1, inherit_code, inherit_instead);  // the code; the restaurant that is given up
    FORMATS(3, consent_stamp);                  // year, month, day
    TEXTS(push_consent_given, push_consent_withdrawn, privacy_consent_given, privacy_consent_withdrawn);
};

struct Updater {
    COLUMNS;
    TEXTS(title_need_update, title_fail, title_check_fail, msg_download_info_fail, no_loacl_Manifest);
    TEXTS(remote_Manifest_fail, title_server_stop, msg_server_stop, title_server_list_not_get);
    TEXTS(msg_server_list_not_get, title_info_not_get, msg_info_not_get, update_cpp, msg_download_err, msg_unzip_err);
    TEXTS(download_site_1, download_site_2, decompressing, sdk_login_error, updating_japan, put_aside);
    TEXTS(server_away, ask_clean, try_again, other_tables);
    FORMATS(1, str_server);
};

}  // namespace texts
