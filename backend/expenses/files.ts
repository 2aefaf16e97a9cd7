import { examplePdf } from '../drawings'
import type { Area } from '../world'

// Files that the back office attaches to records of expenses. Files of different records can have the same name.

export const expenseFilePath = (record: number, name: string) => `expense-files/${record}/${name}`

export const main: Area = server =>
  server.app.get('/expense-files/:record{\\d+}/:name{\\w+\\.\\w+}', context => {
    const { record, name } = context.req.param()
    const text = `${record} ${name}`
    const isPdf = name.endsWith('.pdf')
    return context.body(isPdf ? examplePdf(text) : text, 200, {
      'Content-Type': isPdf ? 'application/pdf' : 'text/plain',
    })
  })
