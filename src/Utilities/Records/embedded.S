/* The message databases; the build names the files. */
.macro embed name, file
  .balign 16
  .globl \name
  .hidden \name
\name:
  .incbin "\file"
  .globl \name\()_end
  .hidden \name\()_end
\name\()_end:
.endm

  .section .rodata
  embed velk_modem_db, VELK_MODEM_DB
  embed velk_modem_xml, VELK_MODEM_XML
  embed velk_ap_db, VELK_AP_DB
  embed velk_ap_xml, VELK_AP_XML

  .section .note.GNU-stack, "", @progbits
